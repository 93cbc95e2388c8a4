/*
 * Scans the raw text of the Vue and CSS files outside `src/look`, and fails with file and line for
 * fixed font sizes and grey hex colours.
 */
import { expect, test } from 'vitest'

const files = import.meta.glob<string>(['/src/**/*.{vue,css}', '!/src/look/**'], { query: '?raw', import: 'default', eager: true })

/**
 * `#999` is expanded to `#999999` first. Near-greys count too: `#f5f7fa` has 245, 247 and 250.
 */
function isGrey(colour: string) {
  const [red = 0, ...others] = (colour.replace(/^#(.)(.)(.)$/, '#$1$1$2$2$3$3').match(/[\da-f]{2}/gi) ?? []).map((channel) =>
    Number.parseInt(channel, 16),
  )
  return red > 0 && red < 255 && others.every((channel) => Math.abs(channel - red) < 12)
}

test('font sizes and greys outside src/look come from the tokens', () => {
  const isStray = (line: string) => /font-size: [\d.]+r?px/.test(line) || line.match(/#([\da-f]{6}|[\da-f]{3})\b/gi)?.some(isGrey)
  expect(
    Object.entries(files).flatMap(([file, text]) =>
      text
        .split('\n')
        .filter(isStray)
        .map((line) => `${file}: ${line.trim()}`),
    ),
  ).toEqual([])
})
