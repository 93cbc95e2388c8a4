import { findSaved } from '@/components/cardEditor/useCardSave'
import { readGrade } from '@/components/exchange/gradeOf'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { cabinetApi, type CatalogueCardEntry, type ManualCardForm } from '@/serve/cabinet'
import { cardListingApi } from '@/serve/cardListing'
import type { Current } from '@/serve/operation'
import { createMoneyAction } from '@/services/outcome'
import { returnTo } from '@/services/returnTo'

/** A card of the catalogue that was added to the cabinet or changed there, or a card entered by hand. */
type Saved = { added: CatalogueCardEntry } | { changed: Current<CatalogueCardEntry & { cabinetId: number }> } | { byHand: ManualCardForm }

const wasFound = (found: unknown) => (found === undefined ? undefined : found !== null)

/**
 * Checks whether the cabinet, or for manual entries the review list, contains the saved card. New cards are recognised by their
 * picture's unique key.
 */
async function isSaved(saved: Saved): Promise<boolean | undefined> {
  if ('byHand' in saved) {
    const reply = await cardListingApi.getCardAuditList({ status: 0, pageNumber: 1, pageSize: 50 }, { hideLoading: true })
    return reply?.resultCode === 200 ? Boolean(reply.data?.list?.some(({ img }) => img === saved.byHand.img)) : undefined
  }
  if ('added' in saved) return wasFound(await findSaved(saved.added.img))
  const card = saved.changed
  const reply = await cabinetApi.getCardLibraryDetail({ cabinetId: card.cabinetId })
  if (reply?.resultCode !== 200 || !reply.data) return undefined
  const { img, comment = '' } = reply.data
  const { psa, psaCompany } = readGrade(reply.data)
  return img === card.img && comment === (card.comment ?? '') && (!card.psa || (psa === card.psa && psaCompany === card.psaCompany))
}

/** Saves a card only once, even after retries, and opens the cabinet. */
export function useEntrySave() {
  const page = usePage()
  const save = createMoneyAction<Saved>({
    name: '保存',
    send(saved) {
      if ('byHand' in saved) return cabinetApi.manualEntryCard(saved.byHand)
      return 'changed' in saved ? cabinetApi.updateCardLibrary(saved.changed) : cabinetApi.addCardLibrary(saved.added)
    },
    hasHappened: isSaved,
    mayAppearLate: true,
    async done(_, saved) {
      toast('byHand' in saved ? '已提交审核' : '保存成功', { icon: 'success' })
      await returnTo(page, '/pagesA/cardCabinets/index', {})
    },
  })
  // Blocks "back" while saving: the user wouldn't see the result.
  page.onBack((from) => from !== 'code' && save.busy)
  return save
}
