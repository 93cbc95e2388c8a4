import type { ImageSearchMatch } from '@/serve/card'

/** Facts that distinguish similar matches. */
export const factsOf = ({ auto, brand, setName, patch, printNum }: ImageSearchMatch): string[] =>
  [auto && '签字', brand, setName, patch && '球衣', printNum && `限编${printNum}`].flatMap((fact) => fact || [])
