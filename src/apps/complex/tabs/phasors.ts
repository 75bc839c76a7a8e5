/*
 * Solves a series or parallel circuit of R, L and C on a sinusoidal source, and draws its phasors.
 * The texts of the fields live in `saved`; an edit goes through `change` to `recompute`, which
 * reads the five values, finds the impedance, and fills both the diagram and the lines of the
 * answer. `read` is where a bad field is marked, and its error ends the computation. What was
 * shown before then stays in place, marked as stale.
 */
import { demand } from '../../../domain/physics/checks.ts'
import { parseElectricValue } from '../../../domain/physics/electricity/typed-values.ts'
import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { isShownWhole, writeNumber } from '../../../engines/text/write-number.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import { PlaneWidget } from '../../../kit/complex/plane.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { markFault, type TgTab, tgFill, tgLatex, tgNote, tgSelect } from '../../../kit/frames/tool-frame.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { noteAmountField } from '../../../shell/writing/field.ts'
import { type Circuit, circuitImpedance, type Phasor, phasorDiagram } from '../mathematics/circuit.ts'
import { type ComplexTabContext, schema } from '../state.ts'
import { decimalLatex, decimalSign, equals } from '../writing/forms.ts'
import { complain, drawNumber, planeAndPanel, textField } from './parts.ts'

/**
 * The order of the keys is the order of the fields, and `read` relies on it to find the field to
 * mark. Each unit is both shown beside its field and given to the parser.
 */
const UNITS = { R: 'Ω', L: 'H', C: 'F', f: 'Hz', V: 'V' } as const
type Name = keyof typeof UNITS
const NAMES = Object.keys(UNITS) as Name[]

const MODES = optionsOf({ serie: 'Serie', paralelo: 'Paralelo' })

/**
 * Without resistance the reactances can cancel out. In series that leaves Z = 0, in parallel an
 * infinite Z, and neither allows the lines of a normal answer.
 */
const RESONANCE = {
  serie:
    'Resonancia sin resistencia: Z = 0 y la corriente crece sin límite. Añade una R o cambia la frecuencia.',
  paralelo: 'Resonancia sin resistencia: Z es infinita y la fuente no entrega corriente (Y = 0, I = 0).',
}

/** An RLC circuit on a sinusoidal source, with its phasor diagram. */
export function createPhasorTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.ac
  let phasors: Phasor[] = []

  const plane = PlaneWidget({
    label: 'Diagrama fasorial',
    draw(ctx, vp, colors) {
      // The colours repeat after six, so a seventh phasor would take the first one again.
      for (const [k, { name, z }] of phasors.entries()) {
        const color = colors.series[k % 6]!
        // The imaginary part changes its sign because y grows downwards on the screen. For z =
        // 3+4i the side is (3, −4), right and up, which puts the label beyond the tip.
        writeLabel(ctx, { text: name, at: drawNumber(ctx, vp, z, { color }), side: [z.re, -z.im], color })
      }
    },
  })

  const connection = tgSelect('Conexión', MODES, saved.mode, (mode) => change({ mode }))
  const fields = NAMES.map((name) => {
    const field = textField(name, saved[name], (text) => {
      // This already recomputes and tells of an error. The field is then read once more on its
      // own, since `recompute` stops at the first bad one, which may be another. The catch is
      // silent so that nothing is told twice.
      change({ [name]: text })
      try {
        return read(name) >= 0
      } catch {
        return false
      }
    })
    noteAmountField(field.input)
    field.append(h('span', {}, UNITS[name]))
    if (name === 'V') field.append(h('span', {}, '(fasor de referencia, 0°)'))
    return field
  })
  const out = h('.tg-out', { 'aria-live': 'polite' })
  const el = planeAndPanel(plane, connection, h('.cx-values', {}, fields), out)

  function change(changes: Partial<typeof saved>) {
    Object.assign(saved, changes)
    connection.set(saved.mode)
    api.persist()
    recompute()
  }

  const settled = () => settleFields(saved, schema.defaults().ac)
  function read(name: Name): number {
    try {
      // An empty field counts as 0, and a negative value is refused with a sentence meant for the
      // user.
      const value = parseElectricValue(settled().fields[name].trim() || '0', UNITS[name], saved[name])
      demand(value >= 0, `${name} debe ser un número ≥ 0.`)
      return value
    } catch (error) {
      markFault(fields[NAMES.indexOf(name)]!)
      // Passed on after marking, because the caller has to know that there is no value.
      throw error
    }
  }

  /** Tells whether there is an answer for what the fields hold. */
  function recompute(): boolean {
    try {
      const circuit: Circuit = { R: read('R'), L: read('L'), C: read('C'), f: read('f'), mode: saved.mode }
      const volts = read('V')
      const { Z } = circuitImpedance(circuit)
      phasors = phasorDiagram(circuit, volts)
      // The origin is included so that the arrows are in view from their start.
      const tips = [complex(0), ...phasors.map(({ z }) => z)]
      const [xs, ys] = [tips.map(({ re }) => re), tips.map(({ im }) => im)]
      plane.fit(Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys), 0.2)
      // A Z of zero or infinity gets the resonance sentence, because the lines below divide by it.
      tgFill(
        out,
        settled().notes.map(tgNote),
        Z.isFinite() && Z.abs() > 0
          ? answerLines(Z, volts).map((latex) => h('.math', {}, tgLatex(ctx, latex)))
          : h('p.warning', {}, RESONANCE[saved.mode]),
      )
      el.removeAttribute('data-stale')
      plane.redraw()
      return true
    } catch (error) {
      // `out` is left as it was, so the mark is what tells that its lines no longer match the
      // fields.
      el.setAttribute('data-stale', '')
      complain(ctx, error)
      return false
    }
  }

  return {
    el,
    render: recompute,
    // Scrolls to the answer only if there is one; after an error the view stays at the fields.
    compute: () => recompute() && out.scrollIntoView({ block: 'nearest' }),
    menu: () => MODES.map(([mode, label]) => ({ label, run: () => change({ mode }) })),
    destroy: plane.destroy,
  }
}

/**
 * Needs a finite Z other than zero. With Z = 3+4i and 10 V, the lines tell 5∠53.13° Ω, Y =
 * 0.12−0.16i S, I = 2∠−53.13° A and cos φ = 0.6, inductive.
 */
function answerLines(Z: ComplexNumber, volts: number): string[] {
  const polar = (z: ComplexNumber) => {
    const [size, angle] = [z.abs(), (z.arg() * 180) / Math.PI]
    // Zero has no angle to tell. This is the current when the source is at 0 V.
    if (!size) return '= 0'
    // An equals sign needs both the size and the angle to be whole in the digits shown; if either
    // is rounded, the pair is approximate.
    const sign = equals(isShownWhole(size, 6) && isShownWhole(angle, 5))
    return `${sign} ${writeNumber(size, 6).latex}\\angle {${writeNumber(angle, 5).latex}}^{\\circ}`
  }
  const binomial = (z: ComplexNumber) => `${decimalSign(z, 6)} ${decimalLatex(z, 6)}`
  const factor = Z.re / Z.abs()
  // The cosine is the same for 3+4i and 3−4i, so the sign of the imaginary part has to tell them
  // apart in words.
  const character = Z.im > 0 ? 'inductivo' : Z.im < 0 ? 'capacitivo' : 'resistivo'
  return [
    `Z ${binomial(Z)}\\ \\Omega ${polar(Z)}`,
    `Y = 1/Z ${binomial(Z.inv())}\\ \\mathrm{S}`,
    `I = ${writeNumber(volts, 6).latex}\\,\\mathrm{V}/Z ${polar(complex(volts).div(Z))}\\ \\mathrm{A}`,
    `\\cos\\varphi ${equals(isShownWhole(factor, 5))} ${writeNumber(factor, 5).latex}\\ (\\text{${character}})`,
  ]
}
