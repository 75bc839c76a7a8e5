import type { CasRequest, CasResult, StepRecord } from '../engine.ts'
import { toCasText } from '../text/cas-text.ts'
import { withGreekSigns } from '../tree/names.ts'

/** What is sent to the algebra engine and what comes back. Nothing here throws: a broken answer gives a failed result. */

/** A request without the fields that say nothing. */
export function buildCasRequest(op: string, fields: Record<string, unknown> = {}): CasRequest {
  const request: CasRequest = { op }
  for (const [name, value] of Object.entries(fields)) {
    if (value === null || value === undefined || value === '' || Number.isNaN(value)) continue
    request[name] = TEXT_FIELDS.has(name) ? inPlainSigns(value) : value
  }
  return request
}

/** The engine's answer as a record that callers can rely on. */
export function normalizeCasResult(answer: unknown): CasResult {
  let record = answer
  if (typeof answer === 'string') {
    try {
      record = JSON.parse(answer)
    } catch {
      return failure('Respuesta inválida del motor CAS.')
    }
  }
  if (!isRecord(record)) return failure('Respuesta vacía del motor CAS.')
  const { ok, error, ...rest } = record
  const warnings = Array.isArray(rest.warnings) ? rest.warnings.map(asText).filter((text) => !!text) : []
  if (!ok) {
    return {
      ...failure(
        asText(error)?.replace(/«[^»]*»/g, (quoted) => withGreekSigns(quoted)) ||
          'Error desconocido del motor CAS.',
        warnings as string[],
      ),
      ...(rest.timeout === true && { timeout: true }),
      ...(rest.cancelled === true && { cancelled: true }),
    }
  }
  // A false or empty decimal means that there is none.
  const numeric = rest.numeric === false ? undefined : asText(rest.numeric) || undefined
  return {
    ...rest,
    ok: true,
    text: asText(rest.text) ?? '',
    latex: asText(rest.latex) ?? '',
    numeric,
    inputLatex: asText(rest.inputLatex),
    steps: Array.isArray(rest.steps) ? rest.steps.filter(isRecord).map(stepRecord) : [],
    warnings: warnings as string[],
  }
}

const TEXT_FIELDS = new Set(['expr', 'lower', 'upper', 'point', 'ics', 'body'])

/** Apps send what they have read. A saved request may hold a text as it was typed, with signs such as π and ². */
function inPlainSigns(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(inPlainSigns)
  if (typeof value !== 'string' || /^[ -~°]*$/.test(value)) return value
  try {
    return toCasText(value, { isPast: true })
  } catch {
    // The engine says what it does not take.
    return value
  }
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const asText = (value: unknown): string | undefined =>
  value === null || value === undefined ? undefined : String(value)

const failure = (error: string, warnings: string[] = []): CasResult => ({
  ok: false,
  error,
  steps: [],
  warnings,
})

function stepRecord(step: Record<string, unknown>): StepRecord {
  const record: StepRecord = { title: asText(step.title) ?? '', latex: asText(step.latex) ?? '' }
  return step.why ? { ...record, why: String(step.why) } : record
}
