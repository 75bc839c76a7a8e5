/*
 * Puts the capacitor tab together from five sections that work on the settings of one lab. The
 * plate section is built first, because the RC section needs a getter for its capacitance and the
 * tab passes rendering, keys and the battery menu on to it. The calculators for a cylinder or
 * sphere and for ceramic codes are made here. In both, the fields call the `refresh` of an
 * outcome, which reads the settings again and writes the result.
 */
import './style.css'
import { capacitanceOfGeometry, parseCeramicCode } from '../../../../domain/physics/electricity/capacitors.ts'
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgLatex, tgNote, tgRow, tgSection } from '../../../../kit/frames/tool-parts.ts'
import { optionsMenu } from '../../../../kit/menu.ts'
import { toolList } from '../../../../kit/tool-list.ts'
import { readValue } from '../../../../kit/written-value.ts'
import { isTextField } from '../../../../shell/ui/text-field.ts'
import { defineTab } from '../../kit/lab.ts'
import { createOutcome, headline } from '../../kit/outcome.ts'
import { createAssociationSection } from './association.ts'
import { createPlateSection } from './plates.ts'
import { createRcSection } from './rc.ts'
import { type CapacitorsLab, FIELDS } from './settings.ts'

export default defineTab('condensadores', FIELDS, (lab) => {
  const plates = createPlateSection(lab)
  return {
    content: toolList({
      Placas: plates.el,
      RC: createRcSection(lab, plates.capacitance),
      Asociación: createAssociationSection(lab),
      'Cilindro y esfera': geometrySection(lab),
      Cerámicos: codeSection(lab),
    }),
    // Decided at each call: while a text field has the focus the answer is the line of numbers,
    // otherwise the canvas.
    answer: () => (isTextField(document.activeElement) ? plates.numbers : plates.stage.canvas),
    render: plates.refresh,
    // Enter works the switch from the figure only, where it is meant.
    compute: undefined,
    // The choice goes through `connect`, not straight into the settings, since the present charge
    // must be stored together with the mode.
    menu: () => [optionsMenu('Pila', FIELDS.modo.options, (modo) => plates.connect(modo))],
    handleKey: plates.stage.handleKey,
  }
})

function geometrySection(lab: CapacitorsLab) {
  const { settings } = lab
  const { el, refresh } = createOutcome(() => {
    const { shape } = settings
    const shell = {
      er: Number(settings.er),
      a: readMetres(settings.a),
      b: readMetres(settings.b),
    }
    // L is read for the cylinder only, so whatever text its hidden field still holds has no effect
    // on a sphere.
    const C = capacitanceOfGeometry(
      shape === 'sphere' ? { ...shell, shape } : { ...shell, shape, L: readMetres(settings.L) },
    )
    return [headline(`C = ${formatEngineering(C, 'F')}`), tgLatex(lab.ctx, FORMULAS[shape], true)]
  })
  // The spoken value gets its unit only if the text ends in a digit or in a digit and a bare
  // prefix: 5 becomes "5 m" and 1m becomes "1 mm", while "2 cm" stays as typed.
  const field = (key: 'a' | 'b' | 'L') =>
    saidAs(lab.textField(key, `${key} (m)`, refresh, { w: '74px' }), {
      // 1m is 1 mm here.
      value: () => settings[key].trim().replace(/(\d)([pnuµmk]?)$/, '$1 $2m'),
    })
  return tgSection(
    'Cilíndrico y esférico',
    tgRow(
      saidAs(lab.segmented('shape', 'Geometría', refresh), { name: 'Condensador' }),
      saidAs(lab.select('er', 'Dieléctrico εᵣ', refresh), { name: 'Dieléctrico' }),
    ),
    tgRow(
      field('a'),
      field('b'),
      lab.showWhen(() => settings.shape === 'cylinder', field('L')),
    ),
    tgNote('Radios interior a y exterior b; admite prefijos (1m = 1 mm). ε₀ = 8,854×10⁻¹² F/m.'),
    el,
  )
}

/** With a length's unit of its own it is a length; a bare prefix is one, as in the other fields. */
const readMetres = (text: string): number =>
  (/ m$|[a-zµμ]m$/.test(text.trim()) ? readValue(text, 'm') : null) ?? parseElectricValue(text, 'm')

/**
 * Keyed by the same `shape` that picks the calculation, so a new shape needs an entry here too.
 * Both denominators are zero at b = a and positive only for b > a.
 */
const FORMULAS = {
  cylinder: 'C = \\frac{2\\pi\\varepsilon_0\\varepsilon_r L}{\\ln(b/a)}',
  sphere: 'C = 4\\pi\\varepsilon_0\\varepsilon_r\\frac{ab}{b - a}',
}

/**
 * Only the `settings` object is taken out here; its `code` is read inside the callback, so that
 * each refresh sees the present text.
 */
function codeSection({ settings, textField }: CapacitorsLab) {
  const { el, refresh } = createOutcome(() =>
    headline(`${settings.code} → ${formatEngineering(parseCeramicCode(settings.code), 'F')}`),
  )
  return tgSection(
    'Código de los cerámicos',
    // The answer repeats it.
    tgRow(unsaid(textField('code', 'Código', refresh, { w: '84px' }))),
    el,
    tgNote(
      'Dos cifras significativas y el número de ceros, en picofaradios: 104 = 10×10⁴ pF = 100 nF (8 y 9 dividen entre 100 y 10).',
    ),
  )
}
