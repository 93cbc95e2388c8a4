import { dropFiles, findFile, keepFile } from '../../keptFiles'
import { loadLocalFile, toLocalFile } from '../../localFiles'
import { uploadForm } from '../../upload'
import type { ChatClient } from '../client'
import type { IMMessage } from '../messages'
import { ChatError } from '../protocol'
import { storedFile } from '../reading'

interface ChosenFile {
  /** Local URL of the file. */
  path: string
  onUploadDone?(): void
}

interface WaitingFile extends ChosenFile {
  /** Settles when the file is stored on the device, or storing has failed. */
  kept?: Promise<unknown>
}

/** Ms without upload progress after which an upload fails. */
const uploadTimeoutMs = 20_000

async function keep({ idClient, attach }: IMMessage, path: string) {
  const { blob, name } = await loadLocalFile(path)
  const preview = attach?.previewImg ? await loadLocalFile(attach.previewImg) : undefined
  await keepFile(idClient, { file: blob, name, preview: preview?.blob })
}

/** iPhones may drop the files that a page holds while the app is in the background. The copy stored on the device survives. */
async function readFile(path: string, idClient: string) {
  const held = await loadLocalFile(path).catch(() => undefined)
  const isThere = await held?.blob
    .slice(0, 1)
    .arrayBuffer()
    .catch(() => undefined)
  if (held && isThere) return held
  const kept = await findFile(idClient)
  if (!kept) throw new Error('The chosen file is gone')
  return toLocalFile(kept.file, kept.name)
}

/** Pictures and videos that are not uploaded yet, by the client id of their message. A copy is stored on the device until then. */
export function createFiles(client: ChatClient, isUnsent: (idClient: string) => boolean) {
  const files = new Map<string, WaitingFile>()
  // Removes files that no unsent message uses, such as those of another account.
  void dropFiles((idClient) => !isUnsent(idClient))

  return {
    has: ({ idClient }: Pick<IMMessage, 'idClient'>) => files.has(idClient),

    add(message: IMMessage, file: ChosenFile) {
      files.set(message.idClient, { ...file, kept: keep(message, file.path).catch(() => undefined) })
    },
    /** Reuses the file for another message. */
    share(from: IMMessage, to: IMMessage) {
      const file = files.get(from.idClient)
      if (file) this.add(to, { path: file.path })
    },
    /** Restores a message's file after a restart. Resolves with nothing when the device could not store it. */
    async restore(message: IMMessage): Promise<IMMessage | undefined> {
      const kept = await findFile(message.idClient)
      if (!kept) return undefined
      files.set(message.idClient, { path: toLocalFile(kept.file, kept.name).path })
      const { w, h } = message.attach ?? {}
      return { ...message, attach: { w, h, ...(kept.preview && { previewImg: toLocalFile(kept.preview).path }) } }
    },

    /** Shows a picture from the device until it is sent. A failed message has no `url`, since others couldn't open it. */
    show(message: IMMessage): IMMessage {
      const file = files.get(message.idClient)
      if (!file || message.type !== 'image') return message
      const { url: _url, previewImg: _preview, ...rest } = message.attach ?? {}
      return { ...message, attach: { ...rest, [message.status === 'sending' ? 'url' : 'previewImg']: file.path } }
    },

    async upload(message: IMMessage): Promise<IMMessage> {
      const file = files.get(message.idClient)
      if (!file) return message
      const local = await readFile(file.path, message.idClient)
      const { size, blob } = local
      const known = /\.([a-z0-9]+)$/i.exec(local.name)?.[1]
      const ext = known ?? /\/(\w+)/.exec(blob.type)?.[1] ?? ''
      const name = known || !ext ? local.name : `${local.name}.${ext}`
      const { address, key, url } = await client.ask('prepareUpload', { name })
      const { status } = await uploadForm(
        address,
        { file: local, name: 'file', fields: { key } },
        { timeout: uploadTimeoutMs, onProgress() {} },
      )
      if (status !== 200) throw new ChatError(status, '文件上传失败')
      file.onUploadDone?.()
      return { ...message, attach: { ...message.attach, url: storedFile(url) ?? url, name, size, ext } }
    },

    /** Deletes the file after the upload, or when its message is deleted. */
    async drop({ idClient }: Pick<IMMessage, 'idClient'>) {
      const file = files.get(idClient)
      if (!files.delete(idClient)) return
      await file?.kept
      await dropFiles((name) => name === idClient)
    },
    clear: () => files.clear(),
  }
}
