import type { Fact } from '@/components/card/FactTable.vue'
import type { GradingLookupResult } from '@/serve/cabinet'

const sportNames: Record<string, string> = { 'BASKETBALL CARDS': '篮球/Basketball' }

/** Facts about a signature graded by PSA/DNA. Their values are empty until the lookup has finished. */
export function signatureFacts(found: GradingLookupResult | undefined): Fact[] {
  const { id = '', grade = '', sport, item = '', primarySubject = '' } = found ?? {}
  const kind = sport || item
  const facts: Fact[] = [
    ['评级编号', String(id)],
    ['评级分数', grade.split(' ')[1] ?? ''],
    ['评级机构', grade && 'PSA&DNA'],
    ['卡片类型', sportNames[kind] ?? kind],
  ]
  return found ? [...facts, ['球员', primarySubject]] : facts
}
