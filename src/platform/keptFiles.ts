import { createStore, del, delMany, get, keys, set, values, type UseStore } from 'idb-keyval'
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
    return await run((disk ??= createStore(`${diskName()}-files`, 'files')))
  } catch {
    return undefined
  }
}

const sizeOf = ({ file, preview }: KeptFile) => file.size + (preview?.size ?? 0)

export const keepFile = (name: string, file: KeptFile) =>
  reach(async (files) => {
    const others = await values<KeptFile>(files)
    if ([file, ...others].reduce((sum, one) => sum + sizeOf(one), 0) <= mostKept) await set(name, file, files)
  })

export const findFile = (name: string) => reach((files) => get<KeptFile>(name, files))
export const dropFile = (name: string) => reach((files) => del(name, files))
export const dropFiles = (isOver: (name: string) => boolean) => reach(async (files) => delMany((await keys<string>(files)).filter(isOver), files))
