import { equationToCasText } from '../../../../domain/cas-commands/equation-text.ts'
import { settleFields } from '../../../../engines/tree/number-marks.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import type { TextKey } from '../../../../kit/frames/controls.ts'
import { FAMILY_IDS, type FamilyId, OrthoFamilyTable } from '../../analysis/orthogonal.ts'
import { readerOf } from '../../parts/reading.ts'
import { askEngine, seriesReply } from '../../replies.ts'
import { type OdeApi, type OdeState, odeSchema } from '../../state.ts'
import { airy, bessel, cauchyEuler, type Lesson, oscillator, polynomials, well } from './lessons.ts'
import { seriesLesson } from './series.ts'

type Section = OdeState['special']

interface Topic {
  label: string
  /** What its form shows; a field that comes first takes the focus. */
  parts: (TextKey<Section> | 'examples' | 'equation')[]
  /** The highest n that it has. */
  most?: number
  /** Refuses a text that will not do. */
  lesson(
    api: Pick<OdeApi, 'ctx' | 'cas' | 'persist' | 'state'>,
    signal: AbortSignal,
  ): Lesson | Promise<Lesson>
}

/** A higher n counts as the highest: the next topic may have it. */
function readN(section: Section) {
  const most = TOPICS[section.mode].most!
  const n = Math.round(readNumber(section.nmax) ?? Number.NaN)
  return n >= 0 ? Math.min(n, most) : readerOf(section).refuse('nmax', `n debe estar entre 0 y ${most}.`)
}

/** The numbers of a topic's form, read by one another, and what to say of that. */
export function settleSection({ mode, sexpr, x0, a, b, z0, nmax }: Section) {
  const texts = { sexpr, x0, a, b, z0 }
  const shown = Object.entries(texts).filter(([key]) =>
    TOPICS[mode].parts.includes(key as keyof typeof texts),
  )
  const { fields, notes } = settleFields(Object.fromEntries(shown), odeSchema.defaults().special)
  const { most = Infinity } = TOPICS[mode]
  const isHigher = (readNumber(nmax) ?? 0) > most
  return { ...texts, ...fields, notes: isHigher ? [...notes, `Aquí n llega hasta ${most}.`] : notes }
}

function readCoefficients(section: Section): [a: number, b: number] {
  const settled = settleSection(section)
  const read = (key: 'a' | 'b') =>
    readNumber(settled[key] || '0') ?? readerOf(section).refuse(key, 'a y b deben ser números.')
  return [read('a'), read('b')]
}

const family = (id: FamilyId): Topic => ({
  label: `Polinomios de ${OrthoFamilyTable[id].name}`,
  parts: ['nmax'],
  most: 10,
  lesson: ({ ctx, state: { special } }) => polynomials(ctx, id, readN(special)),
})

export const TOPICS: Record<Section['mode'], Topic> = {
  series: {
    label: 'Series de potencias y Frobenius',
    parts: ['sexpr', 'x0', 'terms', 'examples'],
    async lesson(api, signal) {
      const { special } = api.state
      const { sexpr, x0 } = settleSection(special)
      const request = {
        sub: 'series',
        expr: sexpr,
        x0: equationToCasText(x0.replace(',', '.') || '0'),
        terms: Math.round(readNumber(special.terms) ?? 0) || 8,
      } as const
      return seriesLesson(api.ctx, await askEngine(api, signal, request, seriesReply, special, 'last'))
    },
  },
  bessel: {
    label: 'Funciones de Bessel',
    parts: ['nmax', 'kind'],
    most: 8,
    lesson: ({ ctx, state: { special } }) => bessel(ctx, readN(special), special.kind),
  },
  airy: { label: 'Funciones de Airy', parts: [], lesson: ({ ctx }) => airy(ctx) },
  euler: {
    label: 'Ecuación de Cauchy-Euler',
    parts: ['a', 'b', 'equation'],
    lesson: ({ ctx, state: { special } }) => cauchyEuler(ctx, ...readCoefficients(special)),
  },
  qho: {
    label: 'Oscilador armónico cuántico',
    parts: ['nmax'],
    most: 12,
    lesson: ({ ctx, state: { special } }) => oscillator(ctx, readN(special)),
  },
  well: {
    label: 'Pozo cuadrado finito',
    parts: ['z0'],
    lesson({ ctx, state: { special } }) {
      const strength = readNumber(special.z0) ?? 0
      return strength > 0 && strength < 200
        ? well(ctx, strength)
        : readerOf(special).refuse('z0', 'z₀ debe estar entre 0 y 200.')
    },
  },
  ...(Object.fromEntries(FAMILY_IDS.map((id) => [id, family(id)])) as Record<FamilyId, Topic>),
}
