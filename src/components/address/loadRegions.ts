import { loadLocalFile } from '@/platform/media'
import tableAddress from './pca.json?url'
import { buildRegions, type RegionNode, type RegionTable } from './regions'

/** Fetched when it is first needed; nothing when it did not come. */
export async function loadRegions(): Promise<RegionNode[] | undefined> {
  try {
    const { blob } = await loadLocalFile(tableAddress)
    return buildRegions(JSON.parse(await blob.text()) as RegionTable)
  } catch {
    return undefined
  }
}
