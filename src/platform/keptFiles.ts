import { entries, get, promisifyRequest, type UseStore } from 'idb-keyval'
import { openDatabase } from './database'
import { databaseName } from './storage'

// Files that are not uploaded yet. They have their own database, because all values in the main one are read at each start.

export interface KeptFile {
  file: Blob
  name: string
  /** First frame of a video. */
  preview?: Blob
}

/** Private tabs on iPhones can't store blobs, only their bytes. */
interface Content {
  buffer: ArrayBuffer
  type: string
  size: number
}

interface Stored {
  file: Blob | Content
  name: string
  preview?: Blob | Content
}

const takeContent = async (blob: Blob): Promise<Content> => ({ buffer: await blob.arrayBuffer(), type: blob.type, size: blob.size })
const toBlob = (kept: Blob | Content) => ('buffer' in kept ? new Blob([kept.buffer], { type: kept.type }) : kept)

/** Maximum size of all files in bytes. A full disk would block all other storage too. */
const maxTotalBytes = 200 * 1024 * 1024

let database: UseStore | undefined

/** Resolves with nothing when the browser has no storage. Files then exist only until the app closes. */
async function withDatabase<Result>(run: (database: UseStore) => Promise<Result>): Promise<Result | undefined> {
  try {
    return await run((database ??= openDatabase(`${databaseName()}-files`, 'files')))
  } catch {
    return undefined
  }
}

const sizeOf = ({ file, preview }: Stored) => file.size + (preview?.size ?? 0)

/** Like the library's own functions, which would enlarge the first file that the app loads. */
const change = (files: UseStore, make: (table: IDBObjectStore) => void) =>
  files('readwrite', (table) => {
    make(table)
    return promisifyRequest<void>(table.transaction)
  })

export const keepFile = (name: string, kept: KeptFile) =>
  withDatabase(async (files) => {
    const others = (await entries<string, Stored>(files)).map(([, other]) => other)
    if ([kept, ...others].reduce((sum, one) => sum + sizeOf(one), 0) > maxTotalBytes) return
    const put = (stored: Stored) => change(files, (table) => table.put(stored, name))
    const { file, preview } = kept
    await put(kept).catch(async () => put({ ...kept, file: await takeContent(file), preview: preview && (await takeContent(preview)) }))
  })

export const findFile = (name: string) =>
  withDatabase(async (files): Promise<KeptFile | undefined> => {
    const found = await get<Stored>(name, files)
    return found && { ...found, file: toBlob(found.file), preview: found.preview && toBlob(found.preview) }
  })

export const dropFiles = (isObsolete: (name: string) => boolean) =>
  withDatabase(async (files) => {
    const obsolete = (await entries<string, Stored>(files)).filter(([name]) => isObsolete(name))
    if (obsolete.length > 0) await change(files, (table) => obsolete.forEach(([name]) => table.delete(name)))
  })
