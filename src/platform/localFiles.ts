export interface LocalFile {
  /** A blob: URL. */
  path: string
  name: string
  size: number
  type: string
  blob: Blob
}

/** Files by their blob: URL, for callers that pass on only the URL. */
const localFiles = new Map<string, LocalFile>()

export function toLocalFile(blob: Blob, name = 'file'): LocalFile {
  const file = { path: URL.createObjectURL(blob), name, size: blob.size, type: blob.type, blob }
  localFiles.set(file.path, file)
  return file
}

/** Releases a file that is no longer shown. Until then the phone keeps it in memory. */
export function forgetLocalFile({ path }: Pick<LocalFile, 'path'>) {
  if (localFiles.delete(path)) URL.revokeObjectURL(path)
}

/** Rejects when the address can't be read. */
export async function loadLocalFile(path: string): Promise<LocalFile> {
  const known = localFiles.get(path)
  if (known) return known
  const reply = await fetch(path)
  if (!reply.ok) throw new Error(`unreadable file: status ${reply.status}`)
  const blob = await reply.blob()
  return { path, name: 'file', size: blob.size, type: blob.type, blob }
}
