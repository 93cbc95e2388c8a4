/** Facts about a card, read from its listing's title. */
interface SaleTitle {
  /** The title without the tags that mark search hits. */
  text: string
  signed: boolean
  rookie: boolean
  /** Grading company and grade, such as "PSA10" or "BGS10 BLACK LABEL". */
  grading?: string
  /** Number of printed copies, such as "25编". */
  printRun?: string
}

/**
 * The first number after the company is a grade only up to 10; "PSA 85" names a certificate. The result keeps half grades and
 * labels such as "BLACK LABEL", because they multiply a card's price.
 */
function readGrading(title: string): string | undefined {
  const company = /PSA|SGC|GGC|BGS|BVG|HGA|CNG|CCG|GSG|KSA/i.exec(title)?.[0]
  if (!company) return undefined
  const [, number = 0, label = ''] = /(\d+(?:\.\d+)?)( black label| pristine)?/i.exec(title.split(company)[1] ?? '') ?? []
  const grade = Number(number)
  return grade > 0 && grade <= 10 ? company + grade + label : company
}

export function readSaleTitle(title: string | null | undefined): SaleTitle {
  const text = (title ?? '').replace(/<\/?[a-z][^<>]*>/gi, '')
  return {
    text,
    signed: /签名|签字|auto|sign/i.test(text),
    // "RC" must be a word of its own: the name "Marcus" contains it too.
    rookie: /新秀|rookie|(^|[^a-z])rcs?([^a-z]|$)/i.test(text),
    grading: readGrading(text),
    printRun: /\d+首编|\d+尾编|\d+\/\d+编|\d+编/.exec(text)?.[0],
  }
}
