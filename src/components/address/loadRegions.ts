import { loadLocalFile } from '@/platform/localFiles'
import { asTrusted, readJson } from '@/platform/records'
import tableAddress from './pca.json?url'
import { buildRegions, type RegionNode, type RegionTable } from './regions'

/** Loads the table of regions on demand, as it is large. Returns undefined on failure. */
export async function loadRegions(): Promise<RegionNode[] | undefined> {
  try {
    const { blob } = await loadLocalFile(tableAddress)
    const table = readJson(await blob.text(), asTrusted<RegionTable>)
    return table && buildRegions(table)
  } catch {
    return undefined
  }
}
