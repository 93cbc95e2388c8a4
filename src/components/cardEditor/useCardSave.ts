import { isPinned } from '@/components/card/cardRules'
import { createListing } from '@/components/offer/createListing'
import { readPrice } from '@/components/offer/prices'
import { confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { holdTaps } from '@/platform/taps'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { isUnanswered, type ApiResponse, type Reply } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { asCardExtras, CardType } from '@/serve/records/cabinet'
import { setSavedFields, prepareUpdate, replaceAll } from '@/services/prepareUpdate'
import { createMoneyAction, tellOutcome } from '@/services/outcome'
import { useCardStore } from '@/store/card'
import { usePublishCardStore } from '@/store/publishCard'
import { currentUserId } from '@/utils/account'
import { readJson } from '@/platform/records'
import { createSingleFlight } from '@/utils/timing'
import {
  describeRecord,
  fromFields,
  readCard,
  toCabinetEntry,
  toFields,
  toListing,
  toQuoteCard,
  type CardForm,
  type CardRecord,
  type Described,
} from './cardForm'

interface NewCard {
  isQuote: boolean
  described: Described
  /** The sent data as JSON, to detect later changes. */
  sent: string
  /** Set when the card was found after a lost response. */
  cabinetId?: number
}

interface Options {
  /** The initial record. */
  record?: CardRecord
  form: CardForm
  describe: () => Described
}

const typeChanged: ApiResponse<never> = { resultCode: 409, message: '' }

/** Milliseconds until a new listing appears in the market's lists. */
const listingDelayMs = 4000

/**
 * Finds the user's card with these photos; each upload has a unique key. Returns null if there is none, and undefined if
 * the cards couldn't be loaded.
 */
export async function findSaved(imgs: string): Promise<CabinetCard | null | undefined> {
  for (let page = 1; ; page++) {
    const reply = await cabinetApi.getCardLibraryList({ userID: currentUserId(), page, pageSize: 50, hideLoading: true })
    if (reply?.resultCode !== 200) return undefined
    const cards = reply.data?.cardCabinet ?? []
    const found = cards.find((card) => card.imgs === imgs)
    // Pinned cards come first, then the newest ones.
    if (found || !cards[0] || !isPinned(cards[0])) return found ?? null
  }
}

/** Saves the card, and lists it if it is for offers. Retries never create a second card. */
export function useCardSave({ record, form, describe }: Options) {
  const page = usePage()
  const card = useCardStore()

  const textOf = (described: Described) =>
    JSON.stringify(form.isQuote ? [toQuoteCard(form, described), toListing(form, 0)] : toCabinetEntry(form, described))

  /** Creates the card. After a lost response it is searched for instead of being sent again. */
  const add = createMoneyAction<NewCard, unknown>({
    name: '保存',
    // All requests count as equal: `done` saves later changes.
    content: () => '',
    send: ({ isQuote, described }) =>
      isQuote ? orderApi.toPutCards(toQuoteCard(form, described)) : cabinetApi.addCardLibrary({ cards: [toCabinetEntry(form, described)] }),
    async hasHappened(request) {
      const saved = await findSaved(request.described.photos.imgs)
      request.cabinetId = saved?.cabinetId
      return saved === undefined ? undefined : saved !== null
    },
    mayAppearLate: true,
    async done(data, { isQuote, described, sent, cabinetId: found }) {
      const now = describe()
      if (found && textOf(now) !== sent) {
        // The user has edited the form while the outcome was unknown.
        Object.assign(form, { cabinetId: found, type: isQuote ? CardType.forOffers : CardType.ordinary })
        return change(now)
      }
      if (!isQuote) return leave(described.photos.imgs, 0)
      const [id] = Array.isArray(data) ? data : []
      const cabinetId = Number(id ?? found ?? (await findSaved(described.photos.imgs))?.cabinetId)
      if (!cabinetId) return void toast('获取卡id失败')
      // From now on saving updates this card, so that a retry doesn't create a second one.
      Object.assign(form, { cabinetId, type: CardType.forOffers })
      return publish()
    },
  })

  /** The data of the last listing request, as JSON. */
  let lastListed = ''
  let listing: ReturnType<typeof toListing>
  const publish = () => {
    lastListed = textOf(describe())
    listing = toListing(form, form.cabinetId)
    return list(listing)
  }
  const list = createListing(listingDelayMs, async () => {
    page.opener.emit('hasEdit')
    const isAsShown = textOf(describe()) === lastListed
    // If another page covers this one, `replace` waits until the user comes back.
    if (await page.replace('/pages/my/sendAuction/index')) clearDrafts()
    if (isAsShown) toast('上架成功', { icon: 'success' })
    else
      void confirm({
        title: '上架成功',
        content: '卡片在您修改之前已经上架，之后的修改没有生效。如需更改，请先下架再重新上架',
        confirmText: '知道了',
        showCancel: false,
      })
  })

  /** The drafts are in global stores: the next editor would start with them. */
  function clearDrafts() {
    card.clearCard()
    usePublishCardStore().clearCard()
  }

  async function leave(imgs: string, type: 0 | 1) {
    const isFromSend = Boolean(page.query.isFromSend)
    if (isFromSend) page.opener.emit('hasEdit')
    if (await page.replace('/pages/poster/index', { data: { imgs }, type, userId: currentUserId(), ...(isFromSend && { isFromSend: 1 }) }))
      clearDrafts()
  }

  /** The saved record that the user has edited; undefined for a new card, which needs no merging. */
  const before = record?.cabinetId ? record : undefined

  async function mergeStored<Body>(described: Described, body: (form: CardForm, described: Described) => Body) {
    if (!before) return replaceAll(body(form, described))
    return prepareUpdate({
      before,
      async read(): Reply<CardRecord> {
        const reply = await cabinetApi.getCardLibraryDetail({ cabinetId: form.cabinetId })
        const type = reply?.data?.type ?? form.type
        if (!form.isQuote && form.type !== CardType.forOffers && type === CardType.forOffers) {
          // Saving it as an ordinary card would end its listing.
          toast('该卡片已改为接报价，请重新打开后再修改')
          return typeChanged
        }
        form.type = type
        return reply
      },
      toFields: (stored) => toFields(readCard(stored), describeRecord(stored)),
      editedFields: toFields(form, described),
      toBody(fields) {
        const [merged, mergedData] = fromFields(fields)
        // Records of cards for offers lack the cabinet's settings.
        const lacksSettings = !form.isQuote && form.type === CardType.forOffers
        return body(lacksSettings ? { ...merged, switchSt: form.switchSt, exchangeDays: form.exchangeDays } : merged, mergedData)
      },
    })
  }

  async function change(described: Described) {
    if (form.isQuote) {
      const now = await mergeStored(described, (...all) => ({ ...toQuoteCard(...all), cabinetId: form.cabinetId }))
      if (!now) return
      if (now.rmbPrice !== readPrice(form.rmbPrice)) {
        // The price was changed on another device: the user must confirm it before listing.
        form.rmbPrice = String(now.rmbPrice)
        if (before) setSavedFields(before, { rmbPrice: form.rmbPrice })
        holdTaps()
        return void toast('价格已在其他设备上修改，请核对后再上架')
      }
      const saving = form.type === CardType.forOffers ? orderApi.toUpdateCards(now) : orderApi.switchQuoteCard(now)
      const isSaved = await tellOutcome(saving)
      // Without a response the card may have been converted. The next save loads its current type.
      if (isSaved || isUnanswered(await saving)) form.type = CardType.forOffers
      if (!isSaved) return
      if (before) setSavedFields(before, toFields(form, described))
      return publish()
    }
    const now = await mergeStored(described, (...all) => ({ ...toCabinetEntry(...all), cabinetId: form.cabinetId }))
    if (!now) return
    const { jsonData, ...entry } = now
    const saving =
      form.type === CardType.forOffers
        ? cabinetApi.updateQuoteCardLibrary({ ...entry, ...(jsonData && { jsonData: readJson(jsonData, asCardExtras) }) })
        : cabinetApi.updateCardLibrary({ cardsUpdateDetail: [now] })
    if (await tellOutcome(saving)) await leave(now.imgs, 1)
  }

  const saveCard = createSingleFlight(async () => {
    // While the outcome of the last listing request is unknown, this only looks it up.
    if (list.unknown) return void (await list(listing))
    const described = describe()
    await (form.cabinetId ? change(described) : add({ isQuote: form.isQuote, described, sent: textOf(described) }))
  })
  // Blocks going back while saving: the user would miss the result.
  page.onBack(() => saveCard.busy)

  return saveCard
}
