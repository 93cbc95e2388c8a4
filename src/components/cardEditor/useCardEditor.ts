import { reactive, ref } from 'vue'
import { needsVerifiedOwner } from '@/components/card/cardRules'
import { findPriceFaults, priceFaultText, type PriceField } from '@/components/offer/prices'
import { useAutoRefresh } from '@/components/page/useAutoRefresh'
import { useIdentityGate } from '@/components/person/useIdentityGate'
import { useCardPhotos } from '@/components/photo/useCardPhotos'
import { useChosenPreference } from '@/components/preference/useChosenPreference'
import { toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { cabinetApi, type CardRecognitionResult, type Sport } from '@/serve/cabinet'
import type { ChosenPlayer } from '@/serve/card'
import { dataOf, type LoadOptions } from '@/serve/operation'
import type { OfferListing } from '@/serve/order'
import { CardType } from '@/serve/records/cabinet'
import { loadSports } from '@/services/sports'
import { useCardStore } from '@/store/card'
import { useUserStore } from '@/store/user'
import { getOssImgurl } from '@/utils/images'
import { asRecord, asText, readJson } from '@/platform/records'
import { createSingleFlight } from '@/utils/timing'
import {
  createForm,
  describeRecord,
  findMissing,
  findSport,
  hasOwnPictures,
  readCard,
  readTerms,
  splitGrade,
  type CardForm,
  type CardRecord,
  type Missing,
} from './cardForm'
import { useCardSave } from './useCardSave'

const longToast = { duration: 3000 }

const otherSport: Sport = { id: 13, name: '其他', ename: 'Other' }

/** Removes the English part of the name, such as "篮球/Basketball" in the list of sports. */
const plainSport = ({ id, name, ename }: Sport): Sport => ({ id, ename, name: name.replace(`/${ename}`, '') })

export type CardEditor = ReturnType<typeof useCardEditor>

interface Options {
  /** The initial record, provided by `SavedCard`. */
  record?: CardRecord
  /** The editor only creates and edits listings. */
  lists?: boolean
}

/** State of the card editor: fills the form, recognises photos, checks and saves. */
export function useCardEditor({ record, lists = false }: Options) {
  const { query, onShow } = usePage()
  const isView = lists && Boolean(query.isView)
  const card = useCardStore()
  card.clearCard()
  /** The attributes are in a store that other pages use too; this keeps the editor's own copy. */
  const chosen = useChosenPreference()

  const number = String(query.ratingValue ?? '')
  const form = reactive<CardForm>(record ? readCard(record, number) : { ...createForm(), number })
  if (query.upLoadType !== undefined) form.isQuote = Number(query.upLoadType) === 0
  // Records of listings lack `type`.
  if (lists)
    Object.assign(form, {
      isQuote: true,
      ...(form.cabinetId && { type: CardType.forOffers }),
      ...(isView && readTerms(record as OfferListing)),
    })

  const photos = useCardPhotos({ company: () => splitGrade(form.grade).company })
  const gate = useIdentityGate('可交换或可出售的卡片,需实名认证\r\n后才能保存,请您先去认证')
  const readSport = () => chosen.read().sportList[0]
  const priceFaults = ref<PriceField[]>([])
  onShow(() => (priceFaults.value = []))

  function describe() {
    const { cardData, sportList, playerList } = chosen.read()
    return { card: cardData, sport: sportList[0], players: playerList, photos: photos.keys() }
  }

  /** Finds a player in the catalogue by name. */
  async function findPlayer(keywords: string, sportId: number): Promise<ChosenPlayer[]> {
    if (!keywords) return []
    const reply = await cabinetApi.getPlayer({ keywords, pageSize: 10, page: 1, sportId: String(sportId) })
    return reply?.data?.players?.slice(0, 1).map(({ cname, name, id }) => ({ cname, name, id })) ?? []
  }

  /** Returns the id of the sport chosen afterwards. */
  async function fillSport({ sportId, sport: name }: CardRecord, loadOptions?: LoadOptions): Promise<number> {
    const found = sportId || name ? findSport(await loadSports(false, loadOptions), { sportId, name }) : undefined
    // The user may have chosen a sport meanwhile.
    if (found && !readSport()?.name) chosen.write({ sportList: [plainSport(found)] })
    return readSport()?.id ?? 0
  }

  /** A saved card has only the id of its sport. Retries until the list with the names has loaded. */
  const nameSport = useAutoRefresh(async (loadOptions) => {
    if (!record?.sportId) return true
    await fillSport(record, loadOptions)
    return useUserStore().sportArray.length > 0
  })

  async function fillPictures({ img, imgBack, grade = '', jsonData }: CardRecord) {
    let pictures: { img?: string; imgBack?: string } = { img, imgBack }
    if (!img && !imgBack && grade) {
      const certID = readJson(jsonData, asRecord({ certID: asText }))?.certID
      pictures = (await cabinetApi.getPsaItemImg({ certID, number, psaCompany: splitGrade(grade).company as 'PSA' }))?.data ?? {}
    }
    for (const [slot, url] of [
      [photos.back, pictures.imgBack],
      [photos.front, pictures.img],
    ] as const) {
      if (url && !slot.photo && !slot.uploading) void slot.copy(getOssImgurl(url))
    }
  }

  function fill(given: CardRecord) {
    const described = describeRecord(given)
    chosen.write({ cardData: described.card, sportList: described.sport ? [described.sport] : [] })
    photos.showUploaded(described.photos)
    if (/basketball/i.test(given.sport ?? '')) chosen.write({ sportList: [{ id: 1, name: '篮球', ename: 'Basketball' }] })
    if (given.cabinetId) {
      void nameSport()
      return chosen.write({ playerList: [...described.players] })
    }
    void fillSport(given)
      .then((sportId) => findPlayer(given.player ?? '', sportId))
      .then((playerList) => chosen.read().playerList.length > 0 || chosen.write({ playerList }))
    if (given.grade ? hasOwnPictures(given.grade) : form.isAuthenticated) void fillPictures(given)
  }
  if (record) fill(record)

  /** Fills the form with the attributes recognised in the photos. Returns false if the recognition failed. */
  async function readPhotos(url: string, isWanted: () => boolean): Promise<boolean> {
    const found: CardRecognitionResult | undefined = dataOf(await cabinetApi.getCardInfoByImg({ url }))
    if (!found) return false
    const sports = found.sport ? await loadSports() : []
    const known = sports.find(({ ename }) => ename === found.sport)
    const nextSport = known ? plainSport(known) : found.sport && sports.length > 0 ? otherSport : undefined
    const names = (found.player ?? '').split(',')
    const players = (await Promise.all(names.map((name) => findPlayer(name, nextSport?.id ?? 0)))).flat()
    if (!isWanted()) return true
    const { year = '', brand = '', setName = '', cardSet = '', printNoS = '' } = found
    chosen.write({
      cardData: { year: String(year), brand, setName, cardSet },
      sportList: nextSport ? [nextSport] : [],
      playerList: players,
    })
    form.printNoS = printNoS
    form.traits = (['rc', 'auto', 'patch'] as const).filter((name) => found[name])
    return true
  }

  const saveCard = useCardSave({ record, form, describe })

  /** Returns the missing field, so that the page can scroll to it. */
  const save = createSingleFlight(async (): Promise<Missing | undefined> => {
    if (photos.busy) return void toast('正在上传图片，请稍后', longToast)
    const missing = findMissing(form, describe(), lists)
    priceFaults.value = form.isQuote ? findPriceFaults(form) : []
    if (missing) {
      toast(missing.text, longToast)
      return missing
    }
    if (priceFaults.value.length > 0) {
      toast(priceFaultText(priceFaults.value), longToast)
      return { part: 'price', text: '' }
    }
    if (needsVerifiedOwner(form.switchSt) && !(await gate.pass())) return undefined
    await saveCard()
    return undefined
  })

  return {
    form,
    /** The form is read-only. */
    isView,
    photos,
    card,
    get sport() {
      return readSport()
    },
    /** Call it before opening the page that chooses an attribute. */
    choose: chosen.startChoosing,
    get priceFaults() {
      return priceFaults.value
    },
    readPhotos,
    /** The form must be locked: changes made now would not be saved. */
    get isSaving() {
      return saveCard.busy
    },
    save,
  }
}
