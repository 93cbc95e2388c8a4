/** Tokens that stand for emojis in message texts, in the order of the picker. Some differ only in case. */
const emojis = [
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

/** Numbers that don't occur in the icon names. */
const unused = [38, 65, 69]
const names = Array.from({ length: emojis.length + unused.length }, (_, n) => n + 1)
  .filter((number) => !unused.includes(number))
  .map((number) => `icon-a-${number}`)

/** Icon names by token. */
export const EMOJI_ICON_MAP: Record<string, string> = Object.fromEntries(emojis.map(([token], n) => [token, names[n] ?? '']))

/** Emoji characters by icon name. */
export const emojiCharacters: Record<string, string> = Object.fromEntries(emojis.map(([, sign], n) => [names[n] ?? '', sign]))

/** Matches every token. Use only with `split`, `replace` and `matchAll`: `test` and `exec` would change its `lastIndex`. */
export const EMOJI_PATTERN = new RegExp(emojis.map(([token]) => `\\[${token.slice(1, -1)}\\]`).join('|'), 'g')
