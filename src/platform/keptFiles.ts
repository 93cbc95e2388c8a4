import { entries, get, promisifyRequest, type UseStore } from 'idb-keyval'
import { openDisk } from './disk'
import { diskName } from './storage'

// Files that still have to leave the phone. They lie apart: other values are all read at each start, and wait for each other.

export interface KeptFile {
  file: Blob
  name: string
  /** The first picture of a video. */
  preview?: Blob
}

/** In bytes, all together: a full disk would refuse everything else too. */
const mostKept = 200 * 1024 * 1024

let disk: UseStore | undefined

/** Where the browser keeps nothing, files are there for this run only. */
async function reach<Result>(run: (disk: UseStore) => Promise<Result>): Promise<Result | undefined> {
  try {
    return await run((disk ??= openDisk(`${diskName()}-files`, 'files')))
  } catch {
    return undefined
  }
}

const sizeOf = ({ file, preview }: KeptFile) => file.size + (preview?.size ?? 0)

/** Like the library's own calls, which would come with the app's first file. */
const change = (files: UseStore, make: (table: IDBObjectStore) => void) =>
  files('readwrite', (table) => {
    make(table)
    return promisifyRequest<void>(table.transaction)
  })

export const keepFile = (name: string, file: KeptFile) =>
  reach(async (files) => {
    const others = (await entries<string, KeptFile>(files)).map(([, other]) => other)
    if ([file, ...others].reduce((sum, one) => sum + sizeOf(one), 0) <= mostKept) await change(files, (table) => table.put(file, name))
  })

export const findFile = (name: string) => reach((files) => get<KeptFile>(name, files))

export const dropFiles = (isOver: (name: string) => boolean) =>
  reach(async (files) => {
    const over = (await entries<string, KeptFile>(files)).filter(([name]) => isOver(name))
    if (over.length > 0) await change(files, (table) => over.forEach(([name]) => table.delete(name)))
  })
