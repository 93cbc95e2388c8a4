import type { ImageSearchMatch } from '@/serve/card'

/** What tells one match from the next. */
export const factsOf = ({ auto, brand, setName, patch, printNum }: ImageSearchMatch): string[] =>
  [auto && '签字', brand, setName, patch && '球衣', printNum && `限编${printNum}`].flatMap((fact) => fact || [])
