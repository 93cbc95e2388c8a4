export interface LocalFile {
  /** A blob: address, for pictures on a page. */
  path: string
  name: string
  size: number
  type: string
  blob: Blob
}

/** By their address, for callers that pass on only that. */
const localFiles = new Map<string, LocalFile>()

export function toLocalFile(blob: Blob, name = 'file'): LocalFile {
  const file = { path: URL.createObjectURL(blob), name, size: blob.size, type: blob.type, blob }
  localFiles.set(file.path, file)
  return file
}

/** For one that nothing shows any more: the phone keeps its bytes until then. */
export function forgetLocalFile({ path }: Pick<LocalFile, 'path'>) {
  if (localFiles.delete(path)) URL.revokeObjectURL(path)
}

/** Fails when the address cannot be read. */
export async function loadLocalFile(path: string): Promise<LocalFile> {
  const known = localFiles.get(path)
  if (known) return known
  const reply = await fetch(path)
  if (!reply.ok) throw new Error(`unreadable file: status ${reply.status}`)
  const blob = await reply.blob()
  return { path, name: 'file', size: blob.size, type: blob.type, blob }
}
