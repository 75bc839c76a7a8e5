import { CombinatoricsError } from '../exact/counts.ts'
import {
  type CountingCall,
  calculatorReading,
  type ExactReading,
  type ExactValue,
  evaluateExactly,
  findCountingCalls,
} from '../exact/evaluate.ts'
import { messageOf } from '../text/wording.ts'
import type { NumericOptions, NumericResult } from './engine.ts'
import { formatBigInt } from './format.ts'

/** What can be counted exactly in a line before it is computed. */
export type CountingScan =
  | ({ kind: 'exact'; warnings: string[] } & ExactValue)
  /** `linear` is the line with its counts written as numbers; `refused` says why one of them stayed. */
  | { kind: 'subst'; linear: string; warnings: string[]; refused?: CombinatoricsError | undefined }

/** Computes the counting functions of a line, C(52, 5) and the like, with all their digits; null when it has none. */
export function scanExactCombinatorics(
  text: string,
  scope: Record<string, string> = {},
): CountingScan | null {
  const reading = scopeReading(scope, parametersOf(text))
  if (!findCountingCalls(text, reading).length) return null
  try {
    return { kind: 'exact', ...evaluateExactly(text, reading) }
  } catch (error) {
    if (!(error instanceof CombinatoricsError)) throw error
  }
  const warnings: string[] = []
  let refused: CombinatoricsError | undefined
  const replace = (call: { name: string; text: string }) => {
    try {
      const value = evaluateExactly(call.text, reading)
      warnings.push(...value.warnings)
      return exactText(value)
    } catch (error) {
      if (!(error instanceof CombinatoricsError)) throw error
      refused ??= /\d\.\d|\.\d/.test(call.text)
        ? new CombinatoricsError(
            `${call.name}(…) necesita argumentos enteros: ${call.text.replace(/\s/g, '')}.`,
          )
        : error
      return call.text
    }
  }
  return { kind: 'subst', linear: replaceCountingCalls(text, replace, reading), warnings, refused }
}

/** A text with each of its outermost counting calls replaced. */
function replaceCountingCalls(text: string, replace: (call: CountingCall) => string, reading: ExactReading) {
  let written = ''
  let from = 0
  for (const call of findCountingCalls(text, reading)) {
    written += text.slice(from, call.start) + replace(call)
    from = call.end
  }
  return written + text.slice(from)
}

const exactText = ({ num, den }: ExactValue) => (den === 1n ? `(${num})` : `((${num})/(${den}))`)

/** Evaluates a calculator line whose counts are exact, whatever their size. */
export async function evaluateWithExactCombinatorics(
  engine: { evaluate(text: string, options?: Partial<NumericOptions>): Promise<NumericResult> },
  text: string,
  options: Partial<NumericOptions> = {},
): Promise<NumericResult> {
  let scan: CountingScan | null
  try {
    scan = scanExactCombinatorics(text, options.scope)
  } catch (error) {
    return { ok: false, error: messageOf(error) }
  }
  if (!scan) return engine.evaluate(text, options)
  if (scan.kind === 'exact' && scan.den === 1n) {
    const digits = options.precision ?? 12
    const formatted = formatBigInt(scan.num, { digits })
    const isShort = formatted.text.replace('-', '').length <= digits
    const numeric = isShort ? formatted.text : formatted.numeric
    return { ok: true, ...formatted, numeric, value: scan.num, warnings: scan.warnings }
  }
  const result = await engine.evaluate(
    scan.kind === 'exact' ? `(${scan.num})/(${scan.den})` : scan.linear,
    options,
  )
  if (result.ok) return { ...result, warnings: [...result.warnings, ...scan.warnings] }
  const refused = scan.kind === 'subst' && scan.refused
  return refused ? { ok: false, error: refused.message, diagnostic: refused.code } : result
}

/** In f(n) := C(n, 2) the n is the function's, whatever value the user gave to n. */
function parametersOf(text: string): string[] {
  const head =
    /^\s*[\p{L}_][\p{L}\p{N}_]*\s*\(([^()]*)\)\s*:?=(?!=)|(?:→|->)\s*[\p{L}_][\p{L}\p{N}_]*\s*\(([^()]*)\)\s*$/u.exec(
      text,
    )
  return (head?.[1] ?? head?.[2] ?? '').split(',').map((name) => name.trim())
}

/** The user's names as the numeric engine reads them: a value may use those defined before it. */
function scopeReading(scope: Record<string, string>, parameters: string[]): ExactReading {
  const keys = Object.keys(scope)
  const defined = new Set(keys.map((key) => key.split('(')[0]!))
  const values = new Map<string, ExactValue | null>()
  const upTo = (limit: number): ExactReading => {
    const reading = calculatorReading((name) => {
      const at = keys.indexOf(name)
      if (at < 0 || at >= limit || parameters.includes(name)) return undefined
      if (!values.has(name)) {
        try {
          values.set(name, evaluateExactly(scope[name]!, upTo(at)))
        } catch (error) {
          if (!(error instanceof CombinatoricsError)) throw error
          values.set(name, null)
        }
      }
      return values.get(name) ?? undefined
    })
    return {
      ...reading,
      functionNamed: (name) => (defined.has(name) ? undefined : reading.functionNamed(name)),
    }
  }
  return upTo(keys.length)
}
