import type { GradingCompany } from '@/serve/cabinet'

// Who grades cards, by the names on their labels.

const codes = {
  'Tessaro&KVT': 'tessakvt',
  PSA: 'PSA',
  'PSA/DNA': 'PSA&DNA',
  BGS: 'BGS',
  KVT: 'KVT',
  SGC: 'SGC',
  CGC: 'CGC',
} as const satisfies Record<string, GradingCompany>

export type Grader = keyof typeof codes

export const codeOf = (grader: Grader): GradingCompany => codes[grader]

/** What is looked up, and to what end: to put a card into the cabinet, to see it, or to see whether it is real. */
export const purposes = {
  listing: {
    title: '发布',
    subject: '评级卡',
    field: '评级',
    button: '下一步',
    graders: ['Tessaro&KVT', 'PSA', 'BGS', 'KVT', 'SGC', 'CGC'],
  },
  lookup: {
    title: '评级查询',
    subject: '评级卡',
    field: '评级',
    button: '查询',
    graders: ['Tessaro&KVT', 'PSA', 'PSA/DNA', 'BGS', 'KVT', 'SGC', 'CGC'],
  },
  authentication: { title: '鉴真查询', subject: '鉴真', field: '鉴真', button: '查询', graders: ['Tessaro&KVT'] },
} as const satisfies Record<string, Record<'title' | 'subject' | 'field' | 'button', string> & { graders: readonly Grader[] }>

export type Purpose = keyof typeof purposes

/** By the form of their numbers. */
export function guessGrader(number: string): Grader | undefined {
  if (number.length === 8 || /^1\d{8}$/.test(number)) return 'PSA'
  return number.length > 8 ? 'BGS' : undefined
}
