/** What a listing's title says about its card. */
interface SaleTitle {
  /** Searches answer with their own marks in it. */
  text: string
  signed: boolean
  rookie: boolean
  /** Grading company and grade, such as "PSA10" or "BGS10 BLACK LABEL". */
  grading?: string
  /** How many were printed, such as "25编". */
  printRun?: string
}

/**
 * The first number behind the company is a grade only up to 10: "PSA 85" names a certificate. Halves and labels count:
 * such copies are sold for many times the price of those that have the number alone.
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
    // "RC" alone: Marcus is no rookie by his name.
    rookie: /新秀|rookie|(^|[^a-z])rcs?([^a-z]|$)/i.test(text),
    grading: readGrading(text),
    printRun: /\d+首编|\d+尾编|\d+\/\d+编|\d+编/.exec(text)?.[0],
  }
}
