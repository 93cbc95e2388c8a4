import { platformTimeout, readBody, TransportError, type HttpReply, type Progress } from './http'
import type { LocalFile } from './localFiles'
import { removePrivateData } from './privateData'

// The only way out for files, so that none takes along where it was made.

export interface UploadOptions {
  /** In ms. With `onProgress` it runs anew with every part that is up: a large file may take its time. */
  timeout?: number
  onProgress?: (progress: Progress) => void
}

/** `fetch` does not tell how far an upload is. */
function send(method: string, url: string, body: Blob | FormData, { timeout = platformTimeout, onProgress }: UploadOptions, type?: string) {
  return new Promise<HttpReply>((resolve, reject) => {
    const request = new XMLHttpRequest()
    const giveUp = () => {
      reject(new TransportError('timeout', true))
      request.abort()
    }
    let patience = setTimeout(giveUp, timeout)
    request.addEventListener('loadend', () => {
      clearTimeout(patience)
      if (request.status > 0) resolve({ status: request.status, body: readBody(request.responseText) })
      else reject(new TransportError('no connection'))
    })
    // Only for who asks: a store has to allow it.
    if (onProgress) {
      request.upload.addEventListener('progress', ({ loaded, total }) => {
        clearTimeout(patience)
        patience = setTimeout(giveUp, timeout)
        onProgress({ loaded, total })
      })
    }
    request.open(method, url)
    if (type) request.setRequestHeader('content-type', type)
    request.send(body)
  })
}

/** Fails with a TransportError without a reply, and with an UnreadablePicture for one that may not leave. */
export const putFile = async (url: string, { blob }: LocalFile, type: string, options: UploadOptions = {}): Promise<HttpReply> =>
  send('PUT', url, await removePrivateData(blob), options, type)

interface Form {
  file: LocalFile
  /** Of the field that holds the file. */
  name: string
  fields?: Record<string, string>
}

/** Fails like `putFile`. */
export async function uploadForm(url: string, { file, name, fields = {} }: Form, options: UploadOptions = {}): Promise<HttpReply> {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.append(key, value)
  form.append(name, await removePrivateData(file.blob), file.name)
  return send('POST', url, form, options)
}
