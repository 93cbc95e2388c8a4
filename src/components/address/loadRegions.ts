import { loadLocalFile } from '@/platform/localFiles'
import { asTrusted, readJson } from '@/platform/records'
import tableAddress from './pca.json?url'
import { buildRegions, type RegionNode, type RegionTable } from './regions'

/** Fetched when it is first needed; nothing when it did not come. */
export async function loadRegions(): Promise<RegionNode[] | undefined> {
  try {
    const { blob } = await loadLocalFile(tableAddress)
    const table = readJson(await blob.text(), asTrusted<RegionTable>)
    return table && buildRegions(table)
  } catch {
    return undefined
  }
}
