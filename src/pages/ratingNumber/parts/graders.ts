import type { GradingCompany } from '@/serve/cabinet'

// Grading companies, by the names on their labels.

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

/** The texts and companies for each purpose: adding a card to the cabinet, looking it up, or checking that it is authentic. */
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

/** Guesses the company from the form of a grading number. */
export function guessGrader(number: string): Grader | undefined {
  if (number.length === 8 || /^1\d{8}$/.test(number)) return 'PSA'
  return number.length > 8 ? 'BGS' : undefined
}
