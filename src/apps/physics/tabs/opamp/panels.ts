/** The controls of the op-amp tab. Each writes the settings, saves, and calls `onChange`. */
import { formatDecimal, formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  activeInputs,
  activeParams,
  mayBeInfinite,
  OPAMP_GROUPS,
  OpAmpConfigTable,
  OpAmpModelPresets,
  PARAMS,
  type ParamKey,
} from '../../../../domain/physics/op-amp/configurations.ts'
import { saidAs, unsaid, withUnit } from '../../../../kit/frames/given.ts'
import {
  tgButton,
  tgCheckbox,
  tgRow,
  tgSegmented,
  tgSelect,
  tgTextField,
} from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { enterField } from '../../../../shell/writing/field.ts'
import { sliderFields } from '../../../../shell/writing/slider.ts'
import { bindControls } from '../../kit/controls.ts'
import type { Lab } from '../../kit/lab.ts'
import type { ScopeScale } from '../../kit/oscilloscope.ts'
import { channelsOf, colorOf, isVisible } from './channels.ts'
import {
  CONFIG_IDS,
  choiceOf,
  formatCompactValue,
  inputUnit,
  KINDS,
  OPAMP_FIELDS,
  readParam,
  SHAPES,
  type SignalTexts,
} from './settings.ts'

export type OpAmpLab = Lab<typeof OPAMP_FIELDS>

export function configurationSelect(lab: OpAmpLab, onChange: () => void): HTMLElement {
  // Starts with an empty list because the options are added below in groups.
  const field = lab.select('cfg', 'Configuración', onChange, [])
  const select = field.querySelector('select')!
  select.ariaLabel = 'Configuración del amplificador'
  for (const [group, label] of Object.entries(OPAMP_GROUPS)) {
    // Goes over all ids so that `at` gives the place in the whole list, not in the group. Ids of
    // other groups yield false instead of an option.
    const options = CONFIG_IDS.map(
      (id, at) =>
        OpAmpConfigTable[id].group === group &&
        h('option', { value: id }, `${at + 1}. ${OpAmpConfigTable[id].name}`),
    )
    select.append(h('optgroup', { label }, options))
  }
  // Has to follow the options: a select ignores a value that none of its options has.
  select.value = lab.settings.cfg
  // The answer is the formula of the circuit.
  return unsaid(field)
}

export function variantControl(
  { settings, persist }: OpAmpLab,
  onChange: () => void,
): HTMLElement | undefined {
  // `texts` belongs to the circuit chosen when the control is built, so the control has to be
  // built again after a change of circuit.
  const [texts, { variants }] = [settings.datos[settings.cfg]!, OpAmpConfigTable[settings.cfg]]
  if (!variants) return undefined
  function choose(other: boolean) {
    texts.other = other
    persist()
    onChange()
  }
  // The checkbox stands for the first variant, so a tick means `other` is false. In the drawing
  // that is the trigger together with its second op-amp.
  if (settings.cfg === 'schmitt') return tgCheckbox(variants[0], !texts.other, (ticked) => choose(!ticked))
  // The labels double as values. `other` false is at index 0 and true at index 1, both when
  // showing the choice and when reading it back.
  const options = variants.map((label) => [label, label] as const)
  return unsaid(
    tgSegmented('Variante del circuito', options, variants[Number(texts.other)]!, (label) =>
      choose(label === variants[1]),
    ),
  )
}

export function opAmpModelPanel(lab: OpAmpLab, onChange: () => void): HTMLElement {
  const { settings } = lab
  const isReal = () => settings.modo === 'real'
  // Copies the numbers of the preset into the three fields, so that they show what is simulated.
  // With `propio` the fields keep their texts as a starting point.
  function choosePreset() {
    if (settings.modelo !== 'propio') {
      const { A0, GBW, SR } = OpAmpModelPresets[settings.modelo]
      lab.assign({ A0: formatCompactValue(A0), GBW: formatCompactValue(GBW), SR: formatDecimal(SR) })
    }
    onChange()
  }
  // Editing A₀, GBW or SR turns the type into `propio`; otherwise the list would still name a
  // preset whose numbers no longer hold.
  function ownValue() {
    lab.assign({ modelo: 'propio' })
    onChange()
  }
  const narrow = (title: string) => ({ title, w: '9ch' })
  return h(
    '.oa-stack',
    {},
    tgRow(
      saidAs(lab.segmented('modo', 'Modelo del op-amp', onChange), {
        name: 'Op-amp',
        value: () => (isReal() ? '' : 'ideal'),
      }),
      lab.showWhen(
        isReal,
        saidAs(lab.select('modelo', 'Tipo de op-amp', choosePreset), {
          name: 'Op-amp',
          value: () =>
            settings.modelo === 'propio'
              ? `A₀ ${settings.A0}, GBW ${settings.GBW}, SR ${settings.SR}`
              : undefined,
        }),
      ),
    ),
    tgRow(
      lab.showWhen(isReal, unsaid(lab.textField('A0', 'A₀', ownValue, narrow('Ganancia en lazo abierto')))),
      lab.showWhen(
        isReal,
        unsaid(lab.textField('GBW', 'GBW (Hz)', ownValue, narrow('Producto ganancia-ancho de banda'))),
      ),
      lab.showWhen(
        isReal,
        unsaid(
          lab.textField('SR', 'SR (V/µs)', ownValue, narrow('Slew rate: velocidad máxima de la salida')),
        ),
      ),
      saidAs(lab.textField('Vcc', '±Vcc (V)', onChange, narrow('Alimentación simétrica')), {
        name: 'Vsat',
        // Gives the subtraction rather than its result, with the texts as they were typed.
        value: () => `${withUnit(settings.Vcc, 'V')} − ${withUnit(settings.caida, 'V')}`,
      }),
      unsaid(lab.textField('caida', 'Caída (V)', onChange, narrow('Vsat = Vcc − caída'))),
    ),
  )
}

/** One for each input. */
export function signalSourcePanels({ settings, persist }: OpAmpLab, onChange: () => void): HTMLElement[] {
  // Choice, names and texts are taken once, so the panels fit the circuit and variant they were
  // built for.
  const choice = choiceOf(settings)
  const names = activeInputs(choice)
  return names.map((name, k) => {
    const texts = settings.datos[choice.id]!.e[name]!
    const controls = bindControls(OPAMP_FIELDS.datos[choice.id]!.e[name]!, texts, persist)
    const unit = inputUnit(name)
    const varies = () => texts.forma !== 'continua'
    // Tells the fields of several inputs apart. With a single input it is empty, which also leaves
    // the phase field out of the row below, as there is no second signal to compare it with.
    const own = names.length > 1 ? ` ${name}` : ''
    // Fields are bound by key, so two of them can share one text: `offset` appears as «Offset» for
    // a varying signal and as «Valor» for a constant one, and the number stays when the shape
    // changes.
    const field = (
      key: Exclude<keyof typeof texts, 'forma'>,
      noun: string,
      unitOfField: string,
      placeholder: string,
      title = `${noun} (${unitOfField}) de ${name}`,
    ) =>
      unsaid(
        controls.textField(key, `${noun}${own} (${unitOfField})`, onChange, { placeholder, title, w: '9ch' }),
      )
    const noise = 'Ruido gaussiano añadido a la señal (desviación estándar)'
    return h(
      '.oa-stack.oa-gen',
      { style: `--oa-c: ${colorOf(channelsOf(choice)[k]!)}` },
      tgRow(
        saidAs(controls.select('forma', `Forma de ${name}`, onChange), {
          name,
          value: () => signalText(texts, unit),
        }),
        controls.showWhen(varies, field('A', 'Amplitud', unit, unit === 'A' ? '100µ' : '1')),
        controls.showWhen(varies, field('f', 'f', 'Hz', '1k')),
        controls.showWhen(varies, field('offset', 'Offset', unit, '0')),
        controls.showWhen(() => !varies(), field('offset', 'Valor', unit, '0')),
        own && controls.showWhen(varies, field('fase', 'Fase', '°', '0')),
        field('ruido', 'Ruido σ', unit, '0', noise),
      ),
    )
  })
}

/** «Seno 1 V, 1 kHz, +2 V, 90°», without an offset, a phase or a noise that is 0. */
function signalText({ forma, A, f, offset, fase, ruido }: SignalTexts, unit: string): string {
  // Takes a decimal comma, so "0,0" counts as zero and so does a blank field. A text with a prefix
  // such as "100m" becomes NaN, which differs from 0, and is therefore kept.
  const isGiven = (text: string) => Number(text.replace(',', '.')) !== 0
  const noise = isGiven(ruido) && `σ ${withUnit(ruido, unit)}`
  // A constant signal is told by its value alone, where the offset is shown even if it is 0. For
  // the other shapes an offset without a sign gets a plus, "2" becoming "+2", so that it is not
  // mistaken for a second amplitude.
  const parts =
    forma === 'continua'
      ? [withUnit(offset || '0', unit), noise]
      : [
          `${SHAPES[forma]} ${withUnit(A || '0', unit)}`,
          withUnit(f, 'Hz'),
          isGiven(offset) && withUnit(offset, unit).replace(/^(?![-−+])/, '+'),
          isGiven(fase) && withUnit(fase, '°'),
          noise,
        ]
  return parts.filter(Boolean).join(', ')
}

/** Changes any value of the circuit. Its list lets the keypad reach what a finger picks in the schematic. */
export function componentEditor({ settings, persist }: OpAmpLab, onChange: () => void) {
  const keys = activeParams(choiceOf(settings))
  const texts = settings.datos[settings.cfg]!.p
  // Undefined for a circuit without values to change. The checks on `key` below then skip the
  // filling in, and the whole editor stays hidden.
  let key = keys[0]!
  // The end of the voltage slider on both sides of 0, until `setRail` gives the real one.
  let rail: number = KINDS.V[2]
  const list = tgSelect(
    'Componente',
    keys.map((one) => [one, PARAMS[one][0].replace('_', '')] as const),
    key,
    edit,
  )
  const field = tgTextField('', '', write, { w: '11ch' })
  const slider = unsaid(h('input.tg-range', { type: 'range' }))
  sliderFields.set(slider, field.querySelector('input')!)
  const [open, short] = [tgButton('Quitar (∞)', () => write('∞')), tgButton('Sin Rₛ (0)', () => write('0'))]
  const kind = () => KINDS[PARAMS[key][1]]

  // Shows another part in the same controls. Nothing is saved and `onChange` is not called, since
  // no value changes.
  function edit(chosen: ParamKey) {
    key = chosen
    const [name, [unit]] = [PARAMS[key][0].replace('_', ''), kind()]
    list.set(key)
    // The first child of the field is the text of its label. The visible and the spoken name are
    // set together so that they agree.
    field.firstChild!.textContent = field.control!.ariaLabel = `${name} (${unit})`
    field.set(texts[key]!)
    slider.ariaLabel = `${name} (deslizador)`
    open.hidden = !mayBeInfinite(settings.cfg, key)
    short.hidden = key !== 'Rs'
    placeSlider()
  }
  // For a logarithmic kind, `from` and `to` are powers of ten and the slider holds the exponent.
  // Infinity lands at the right end and 0 at the left, through the clamping. A text that cannot be
  // read puts the slider at the right end, or at 0 on a linear scale.
  function placeSlider() {
    const [unit, from, to, isLog] = kind()
    const [min, max] = unit === 'V' ? [-rail, rail] : [from, to]
    // The limits go in before the value, because the browser clamps a value to the limits in force
    // when it is set.
    Object.assign(slider, { min, max, step: isLog ? 0.05 : 0.1 })
    try {
      const value = readParam(settings, key)
      slider.valueAsNumber = Math.max(min, Math.min(max, isLog ? Math.log10(value) : value))
    } catch {
      slider.valueAsNumber = isLog ? max : 0
    }
  }
  // While sliding, just the text of the field follows. `edit` would also place the slider again
  // from that text, under the finger that is moving it.
  function write(text: string, isSliding = false) {
    texts[key] = text
    persist()
    if (isSliding) field.set(text)
    else edit(key)
    onChange()
  }
  slider.addEventListener('input', () => {
    const at = slider.valueAsNumber
    // Rounds to two digits on a logarithmic scale: at 3.35, 10 to that power is 2238.7, which is
    // written as 2200.
    write(kind()[3] ? formatCompactValue(Number((10 ** at).toPrecision(2))) : formatDecimal(at), true)
  })
  if (key) edit(key)

  return {
    // The answer shows the values of all parts.
    el: h('.oa-stack', { hidden: !key }, tgRow(unsaid(list), unsaid(field), open, short), slider),
    setRail(Vsat: number) {
      // Rounds up to the slider's step of 0.1 so that Vsat stays within reach: 13.25 gives 13.3.
      // The 1e-9 absorbs floating-point noise, without which 13.500000000000002 would give 13.6.
      const tenths = Math.ceil(10 * Vsat - 1e-9) / 10
      if (tenths === rail) return
      rail = tenths
      if (key) placeSlider()
    },
    // Switches to the part first, so that the field being entered already holds its value.
    pick(chosen: ParamKey) {
      edit(chosen)
      enterField(field.querySelector('input')!)
    },
  }
}

/** A switch for each channel of the oscilloscope, with its scale where that is known. */
export const channelChips = (
  { settings, persist }: OpAmpLab,
  onChange: () => void,
  scales?: Record<string, ScopeScale>,
) =>
  channelsOf(choiceOf(settings)).map((channel) => {
    const { n, name, title, key, unit } = channel
    const scale = scales ? ` · ${formatEngineering(scales[key]!.div, unit)}/div` : ''
    const attributes = { type: 'button', title, style: `--oa-c: ${colorOf(channel)}`, onclick }
    const chip = h('button.chip', attributes, `CH${n} ${name}${scale}`)
    const show = () => {
      chip.ariaPressed = String(isVisible(settings, channel))
    }
    function onclick() {
      // Being visible now becomes being hidden, which flips the switch. The key includes the
      // circuit, so each circuit remembers its own hidden channels.
      settings.ocultos[`${settings.cfg}:${key}`] = isVisible(settings, channel)
      persist()
      show()
      onChange()
    }
    show()
    return chip
  })
