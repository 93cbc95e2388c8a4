/*
 * Answers lookups of a grading number with card details and pictures. Both handlers find the card
 * through findGraded, so the separate picture request shows the same card as the details. Scores
 * and population figures are derived from the card number or fixed.
 */
import { cabinetApi } from '@/serve/cabinet'
import { answer, fail } from '../answer'
import { cards } from '../cabinets'
import { cardOf } from '../cards'
import { backPicture, cardPicture, pictureOf } from '../pictures'
import { knownCards } from '../recognition'
import { sports } from '../sports'

// Lookup of grading numbers. Every number with enough digits belongs to a card, always the same one. Numbers of the
// transfer warehouse belong to the cards stored there.

const minDigits = 6

function findGraded(number: string) {
  if (!/^\d+$/.test(number) || number.length < minDigits) fail(500, '未查询到该编号')
  const stored = [...cards.values()].find(({ authenticNumber }) => authenticNumber === number)
  // A stored card's own picture takes precedence. Otherwise the last nine digits are used, which
  // keeps long numbers exact: 123456789012 becomes 456789012 % knownCards.
  return pictureOf(stored?.imgs) ?? Number(number.slice(-9)) % knownCards
}

answer(cabinetApi.getPsaItem, ({ data: { number, psaCompany }, origin }) => {
  const card = findGraded(number)
  const { title, sportId, player, year, brand, setName, cardSet, printNo } = cardOf(card)
  const sport = (sports.find(({ id }) => id === sportId)?.ename ?? '').toUpperCase()
  // Card 6 gives 6 % 4 = 2 and thus 9.5.
  const score = ['8.5', '9', '9.5', '10'][card % 4] ?? '9'
  // This company gets a shorter answer about an autograph, without pictures.
  if (psaCompany === 'PSA&DNA') return { id: number, item: 'TRADING CARD', primarySubject: player?.name ?? '', grade: `AUTO ${score}` }
  const isOwn = psaCompany === 'tessakvt'
  // For the own company, the barcode is empty when the card number is divisible by 3, so both
  // cases occur.
  return {
    ...(isOwn && { psaBarcode: card % 3 ? String(81_000_000 + card) : '' }),
    sport: `${sport} CARDS`,
    year: year.slice(0, 4),
    brand,
    setName,
    cardSet,
    player: player?.name ?? '',
    cardNum: String(card + 1),
    printNoS: printNo,
    grade: `${isOwn ? 'KVT' : psaCompany} ${score}`,
    brandDetail: title,
    // Pictures of PSA need a separate request, `getPsaItemImg`.
    ...(psaCompany !== 'PSA' && { img: `${origin}/oss/${cardPicture(card)}`, imgBack: `${origin}/oss/${backPicture(card)}` }),
    jsonData: {
      certID: number,
      pop_down: 40 + card,
      pop_down_higher: card % 9,
      pop_85: 12,
      pop_9: 48,
      pop_95: 31,
      pop_10: 9,
      pop_10_black: 1,
    },
  }
})

answer(cabinetApi.getPsaItemImg, ({ data: { number }, origin }) => {
  const card = findGraded(number)
  return { img: `${origin}/oss/${cardPicture(card)}`, imgBack: `${origin}/oss/${backPicture(card)}` }
})
