/** a(n) = 2a(n − 1) + 1 speaks of the terms of a sequence; n(n + 1) = n(n − 1) + 6 is about n. */
const TERMS =
  /(?<![A-Za-z_])([a-z])\((?!\1)(?:([a-z])\)=(?:[^;,]|,\d)*(?<![A-Za-z_])\1\(\2-\d+|([nk])(?:[-+]\d+\)(?:[^;,]|,\d)*(?<![A-Za-z_])\1\(\3(?:[-+]\d+)?|\)(?:[^;,]|,\d)*(?<![A-Za-z_])\1\(\3[-+]\d+))\)/

/** The letter of the sequence whose recurrence a line is, typed or as LaTeX: its terms are no products. */
export const sequenceIn = (line: string): string | undefined =>
  line.includes('=')
    ? TERMS.exec(
        line.replace(/\\(?:left|right)|\s+(?=[-−+()=])|(?<=[-−+()=])\s+/g, '').replaceAll('−', '-'),
      )?.[1]
    : undefined
