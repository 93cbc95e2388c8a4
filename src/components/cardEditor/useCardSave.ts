import { createListing } from '@/components/offer/createListing'
import { readPrice } from '@/components/offer/prices'
import { confirm, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { holdTaps } from '@/platform/taps'
import { cabinetApi, type CabinetCard } from '@/serve/cabinet'
import { isUnanswered, type ApiResponse, type Reply } from '@/serve/operation'
import { orderApi } from '@/serve/order'
import { asCardExtras, CardType } from '@/serve/records/cabinet'
import { compareWith, joinChange, replaceAll } from '@/services/joinChange'
import { createMoneyAction, tellOutcome } from '@/services/outcome'
import { useCardStore } from '@/store/card'
import { usePublishCardStore } from '@/store/publishCard'
import { currentUserId } from '@/utils/account'
import { readJson } from '@/platform/records'
import { createSingleFlight } from '@/utils/timing'
import {
  describeRecord,
  ofFields,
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
  /** As text, to see what was changed since it was sent. */
  sent: string
  /** Once it was found to be there. */
  cabinetId?: number
}

interface Options {
  /** What the form started with. */
  record?: CardRecord
  form: CardForm
  describe: () => Described
}

const nothingSent: ApiResponse<never> = { resultCode: 409, message: '' }

/** How long the market takes until its lists show a new card. */
const listingTime = 4000

/** The user's own card with these photos: no two have the same. Nothing when nobody could say, `null` for none. */
export async function findSaved(imgs: string): Promise<CabinetCard | null | undefined> {
  for (let page = 1; ; page++) {
    const reply = await cabinetApi.getCardLibraryList({ userID: currentUserId(), page, pageSize: 50, hideLoading: true })
    if (reply?.resultCode !== 200) return undefined
    const cards = reply.data?.cardCabinet ?? []
    const found = cards.find((card) => card.imgs === imgs)
    // The newest come first, but for those that are pinned over them.
    if (found || !cards[0]?.sortId) return found ?? null
  }
}

/** Keeps the card in the cabinet, or among those that take offers, and lists it there. One card, however often it is tried. */
export function useCardSave({ record, form, describe }: Options) {
  const page = usePage()
  const card = useCardStore()

  const textOf = (described: Described) =>
    JSON.stringify(form.isQuote ? [toQuoteCard(form, described), toListing(form, 0)] : toCabinetEntry(form, described))

  /** A new card: sent once, and looked for when there was no reply. */
  const add = createMoneyAction<NewCard, unknown>({
    name: '保存',
    // What was changed meanwhile is saved afterwards.
    content: () => '',
    send: ({ isQuote, described }) =>
      isQuote ? orderApi.toPutCards(toQuoteCard(form, described)) : cabinetApi.addCardLibrary({ cards: [toCabinetEntry(form, described)] }),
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
        Object.assign(form, { cabinetId: found, type: isQuote ? CardType.forOffers : CardType.ordinary })
        return change(now)
      }
      if (!isQuote) return leave(described.photos.imgs, 0)
      const [id] = Array.isArray(data) ? data : []
      const cabinetId = Number(id ?? found ?? (await findSaved(described.photos.imgs))?.cabinetId)
      if (!cabinetId) return void toast('获取卡id失败')
      // From here on it is a card that is changed: another try makes no second one.
      Object.assign(form, { cabinetId, type: CardType.forOffers })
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

  /** Of a page that has gone it would be the next one's form. */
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

  /** Nothing for a new card: it stands there as it does here. */
  const before = record?.cabinetId ? record : undefined

  async function join<Body>(described: Described, body: (form: CardForm, described: Described) => Body) {
    if (!before) return replaceAll(body(form, described))
    return joinChange({
      before,
      async read(): Reply<CardRecord> {
        const reply = await cabinetApi.getCardLibraryDetail({ cabinetId: form.cabinetId })
        const type = reply?.data?.type ?? form.type
        if (!form.isQuote && form.type !== CardType.forOffers && type === CardType.forOffers) {
          // Saved as one that is only kept, it would leave the market.
          toast('该卡片已改为接报价，请重新打开后再修改')
          return nothingSent
        }
        form.type = type
        return reply
      },
      fill: (stored) => toFields(readCard(stored), describeRecord(stored)),
      form: toFields(form, described),
      body(fields) {
        const [now, made] = ofFields(fields)
        // The record of a card that takes offers doesn't say what the cabinet shows of it.
        const isBack = !form.isQuote && form.type === CardType.forOffers
        return body(isBack ? { ...now, switchSt: form.switchSt, shelfDays: form.shelfDays } : now, made)
      },
    })
  }

  async function change(described: Described) {
    if (form.isQuote) {
      const now = await join(described, (...all) => ({ ...toQuoteCard(...all), cabinetId: form.cabinetId }))
      if (!now) return
      if (now.rmbPrice !== readPrice(form.rmbPrice)) {
        // Nobody sells for a price that they have not seen.
        form.rmbPrice = String(now.rmbPrice)
        if (before) compareWith(before, { rmbPrice: form.rmbPrice })
        holdTaps()
        return void toast('价格已在其他设备上修改，请核对后再上架')
      }
      const saving = form.type === CardType.forOffers ? orderApi.toUpdateCards(now) : orderApi.switchQuoteCard(now)
      const isSaved = await tellOutcome(saving)
      // Without a reply it may take offers by now. The next save reads whether it does.
      if (isSaved || isUnanswered(await saving)) form.type = CardType.forOffers
      if (!isSaved) return
      if (before) compareWith(before, toFields(form, described))
      return publish()
    }
    const now = await join(described, (...all) => ({ ...toCabinetEntry(...all), cabinetId: form.cabinetId }))
    if (!now) return
    const { jsonData, ...entry } = now
    const saving =
      form.type === CardType.forOffers
        ? cabinetApi.updateQuoteCardLibrary({ ...entry, ...(jsonData && { jsonData: readJson(jsonData, asCardExtras) }) })
        : cabinetApi.updateCardLibrary({ cardsUpdateDetail: [now] })
    if (await tellOutcome(saving)) await leave(now.imgs, 1)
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
