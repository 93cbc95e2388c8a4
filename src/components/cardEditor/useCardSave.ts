import { createListing } from '@/components/offer/createListing'
import { confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { orderApi } from '@/serve/order'
import { asCardExtras } from '@/serve/records/cabinet'
import { createMoneyAction, tellOutcome } from '@/services/outcome'
import { useCardStore } from '@/store/card'
import { usePublishCardStore } from '@/store/publishCard'
import { currentUserId } from '@/utils/account'
import { readJson } from '@/utils/records'
import { createSingleFlight } from '@/utils/timing'
import { toCabinetEntry, toCabinetUpdate, toListing, toQuoteCard, type CardForm, type Described } from './cardForm'

interface NewCard {
  isQuote: boolean
  described: Described
  /** As text, to see what was changed since it was sent. */
  sent: string
  /** Once it was found to be there. */
  cabinetId?: number
}

interface Options {
  form: CardForm
  describe: () => Described
}

/** How long the market takes until its lists show a new card. */
const listingTime = 4000

/** The user's own card with these photos: no two have the same. Nothing when nobody could say, `null` for none. */
export async function findSaved(imgs: string): Promise<CabinetCard | null | undefined> {
  const reply = await cabinetApi.getCardLibraryList({ userID: currentUserId(), page: 1, pageSize: 50, hideLoading: true })
  return reply?.resultCode === 200 ? (reply.data?.cardCabinet?.find((card) => card.imgs === imgs) ?? null) : undefined
}

/** Keeps the card in the cabinet, or among those that take offers, and lists it there. One card, however often it is tried. */
export function useCardSave({ form, describe }: Options) {
  const page = usePage()
  const card = useCardStore()

  const textOf = (described: Described) => JSON.stringify(form.isQuote ? [toQuoteCard(form, described), toListing(form, 0)] : toCabinetEntry(form, described))

  /** A new card: sent once, and looked for when there was no reply. */
  const add = createMoneyAction<NewCard, unknown>({
    name: '保存',
    // What was changed meanwhile is saved afterwards.
    content: () => '',
    send: ({ isQuote, described }) => (isQuote ? orderApi.toPutCards(toQuoteCard(form, described)) : cabinetApi.addCardLibrary({ cards: [toCabinetEntry(form, described)] })),
    async hasHappened(request) {
      const saved = await findSaved(request.described.photos.imgs)
      request.cabinetId = saved?.cabinetId
      return saved === undefined ? undefined : saved !== null
    },
    showsLate: true,
    async done(data, { isQuote, described, sent, cabinetId: found }) {
      const now = describe()
      if (found && textOf(now) !== sent) {
        // Changed while nobody knew whether it had been saved.
        Object.assign(form, { cabinetId: found, type: isQuote ? 7 : 0 })
        return change(now)
      }
      if (!isQuote) return leave(described, 0)
      const [id] = Array.isArray(data) ? data : []
      const cabinetId = Number(id ?? found ?? (await findSaved(described.photos.imgs))?.cabinetId)
      if (!cabinetId) return void toast('获取卡id失败')
      // From here on it is a card that is changed: another try makes no second one.
      Object.assign(form, { cabinetId, type: 7 })
      return publish()
    },
  })

  /** As it was last listed. */
  let listed = ''
  let listing: ReturnType<typeof toListing>
  const publish = () => {
    listed = textOf(describe())
    listing = toListing(form, form.cabinetId)
    return list(listing)
  }
  const list = createListing(listingTime, async () => {
    page.opener.emit('hasEdit')
    const isAsShown = textOf(describe()) === listed
    // Under another page this waits until the user comes back.
    await page.replace('/pages/my/sendAuction/index')
    clearDrafts()
    if (isAsShown) toast('上架成功', { icon: 'success' })
    else void confirm({ title: '上架成功', content: '卡片在您修改之前已经上架，之后的修改没有生效。如需更改，请先下架再重新上架', confirmText: '知道了', showCancel: false })
  })

  function clearDrafts() {
    card.clearCard()
    usePublishCardStore().clearCard()
  }

  async function leave({ photos }: Described, type: 0 | 1) {
    const isFromSend = Boolean(page.query.isFromSend)
    if (isFromSend) page.opener.emit('hasEdit')
    await page.replace('/pages/poster/index', { data: { imgs: photos.imgs }, type, userId: currentUserId(), ...(isFromSend && { isFromSend: 1 }) })
    clearDrafts()
  }

  async function change(described: Described) {
    if (form.isQuote) {
      const body = { ...toQuoteCard(form, described), cabinetId: form.cabinetId }
      if (!(await tellOutcome(form.type === 7 ? orderApi.toUpdateCards(body) : orderApi.switchQuoteCard(body)))) return
      form.type = 7
      return publish()
    }
    const update = toCabinetUpdate(form, described)
    const { jsonData, ...entry } = { ...toCabinetEntry(form, described), cabinetId: form.cabinetId }
    const saving =
      form.type === 7
        ? cabinetApi.updateQuoteCardLibrary({ ...entry, ...(jsonData && { jsonData: readJson(jsonData, asCardExtras) }) })
        : cabinetApi.updateCardLibrary({ cardsUpdateDetail: [update] })
    if (await tellOutcome(saving)) await leave(described, 1)
  }

  const keep = createSingleFlight(async () => {
    // What nobody knows about yet is asked for again before anything else is sent.
    if (list.unknown) return void (await list(listing))
    const described = describe()
    await (form.cabinetId ? change(described) : add({ isQuote: form.isQuote, described, sent: textOf(described) }))
  })
  // Nobody would learn what becomes of it.
  page.onBack(() => keep.busy)

  return keep
}
