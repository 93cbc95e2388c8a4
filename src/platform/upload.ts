import { defaultTimeoutMs, readBody, TransportError, type HttpReply, type Progress } from './http'
import type { LocalFile } from './localFiles'
import { removePrivateData } from './privateData'

// All uploads go through this file, which removes private metadata.

export interface UploadOptions {
  /** In ms. With `onProgress` the timeout restarts at each progress event, so that large files may take long. */
  timeout?: number
  onProgress?: (progress: Progress) => void
}

/** Uses XMLHttpRequest, because `fetch` reports no upload progress. */
function send(
  method: string,
  url: string,
  body: Blob | FormData,
  { timeout = defaultTimeoutMs, onProgress }: UploadOptions,
  type?: string,
) {
  return new Promise<HttpReply>((resolve, reject) => {
    const request = new XMLHttpRequest()
    const giveUp = () => {
      reject(new TransportError('timeout', true))
      request.abort()
    }
    let timer = setTimeout(giveUp, timeout)
    request.addEventListener('loadend', () => {
      clearTimeout(timer)
      if (request.status > 0) resolve({ status: request.status, body: readBody(request.responseText) })
      else reject(new TransportError('no connection'))
    })
    // Upload listeners trigger a CORS preflight that the file server has to allow.
    if (onProgress) {
      request.upload.addEventListener('progress', ({ loaded, total }) => {
        clearTimeout(timer)
        timer = setTimeout(giveUp, timeout)
        onProgress({ loaded, total })
      })
    }
    request.open(method, url)
    if (type) request.setRequestHeader('content-type', type)
    request.send(body)
  })
}

/** Rejects with a TransportError when there is no response, and with an UnreadablePicture when metadata can't be removed. */
export const putFile = async (url: string, { blob }: LocalFile, type: string, options: UploadOptions = {}): Promise<HttpReply> =>
  send('PUT', url, await removePrivateData(blob), options, type)

interface Form {
  file: LocalFile
  /** Name of the form field for the file. */
  name: string
  fields?: Record<string, string>
}

/** Rejects like `putFile`. */
export async function uploadForm(url: string, { file, name, fields = {} }: Form, options: UploadOptions = {}): Promise<HttpReply> {
  const form = new FormData()
  for (const [key, value] of Object.entries(fields)) form.append(key, value)
  form.append(name, await removePrivateData(file.blob), file.name)
  return send('POST', url, form, options)
}
