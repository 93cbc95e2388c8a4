/** What stands in a text for an emoji, and how the phone draws it, in the order of the picker. Some differ by a letter's case. */
const signs = [
  ['[Laugh]', '😄'],
  ['[Happy]', '😊'],
  ['[Sexy]', '😍'],
  ['[Cool]', '😎'],
  ['[Mischievous]', '😜'],
  ['[Kiss]', '😘'],
  ['[Spit]', '😛'],
  ['[Squint]', '😆'],
  ['[Cute]', '🥰'],
  ['[Grimace]', '😬'],
  ['[Snicker]', '🤭'],
  ['[Joy]', '😂'],
  ['[Ecstasy]', '🤩'],
  ['[Surprise]', '😲'],
  ['[Tears]', '😭'],
  ['[Sweat]', '😅'],
  ['[Angle]', '😇'],
  ['[Funny]', '🤪'],
  ['[Awkward]', '😓'],
  ['[Thrill]', '😱'],
  ['[Cry]', '😢'],
  ['[Fretting]', '😟'],
  ['[Terrorist]', '👿'],
  ['[Halo]', '😵'],
  ['[Shame]', '😳'],
  ['[Sleep]', '😴'],
  ['[Tired]', '😫'],
  ['[Mask]', '😷'],
  ['[ok]', '👌'],
  ['[AllRight]', '🙂'],
  ['[Despise]', '😒'],
  ['[Uncomfortable]', '😖'],
  ['[Disdain]', '🙄'],
  ['[ill]', '🤒'],
  ['[Mad]', '🤬'],
  ['[Ghost]', '👻'],
  ['[Angry]', '😡'],
  ['[Unhappy]', '😞'],
  ['[Frown]', '☹️'],
  ['[Broken]', '💔'],
  ['[Beckoning]', '👋'],
  ['[Ok]', '🆗'],
  ['[Low]', '👎'],
  ['[Nice]]', '👍'],
  ['[Applause]', '👏'],
  ['[GoodJob]', '💪'],
  ['[Hit]', '👊'],
  ['[Please]', '🙏'],
  ['[Bye]', '🙋'],
  ['[First]', '☝️'],
  ['[Fist]', '✊'],
  ['[GiveMeFive]', '🖐️'],
  ['[Knife]', '🔪'],
  ['[Hi]', '🤟'],
  ['[No]', '🙅'],
  ['[Hold]', '🤝'],
  ['[Think]', '🤔'],
  ['[Pig]', '🐷'],
  ['[NoListen]', '🙉'],
  ['[NoLook]', '🙈'],
  ['[NoWords]', '🙊'],
  ['[Monkey]', '🐵'],
  ['[Bomb]', '💣'],
  ['[Cloud]', '☁️'],
  ['[Rocket]', '🚀'],
  ['[Ambulance]', '🚑'],
  ['[Poop]', '💩'],
] as const

/** Numbers that the pictures' names leave out. */
const unused = [38, 65, 69]
const names = Array.from({ length: signs.length + unused.length }, (_, n) => n + 1)
  .filter((number) => !unused.includes(number))
  .map((number) => `icon-a-${number}`)

/** The icon's name by its token. */
export const EMOJI_ICON_MAP: Record<string, string> = Object.fromEntries(signs.map(([token], n) => [token, names[n] ?? '']))

/** What to draw, by the icon's name. */
export const emojiSigns: Record<string, string> = Object.fromEntries(signs.map(([, sign], n) => [names[n] ?? '', sign]))

/** Finds every token. For `split`, `replace` and `matchAll`, which leave it as it is. */
export const EMOJI_PATTERN = new RegExp(signs.map(([token]) => `\\[${token.slice(1, -1)}\\]`).join('|'), 'g')
