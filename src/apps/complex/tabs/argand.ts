/*
 * Joins the list of numbers, the chosen operation and the plane into one tab. The numbers live in
 * the saved state behind `createArgandNumbers`; typing, dragging and keys all change them through
 * `place`, and `refresh` then writes rows, result and drawing from one reading of the scene. While
 * `isDragging` is set, formulas are plain text, and the end of the drag typesets them. Changes
 * made by button, menu or exponent go through `edited`, which may also move the view.
 */
import { formatComplex } from '../../../engines/complex/format.ts'
import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { settleParts } from '../../../engines/tree/one-writer.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import { cleanComplex, cleanSum } from '../../../kit/complex/functions.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { type TgTab, tgNote, tgRow, tgSelect } from '../../../kit/frames/tool-frame.ts'
import { ARROWS } from '../../../kit/keys.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconButton, iconClose } from '../../../shell/ui/icons.ts'
import { createArgandNumbers } from '../mathematics/argand.ts'
import { remarksOnAngles } from '../mathematics/line.ts'
import { snapStep, VISUAL_OP_IDS, VISUAL_OPS, type VisualOpId } from '../mathematics/visual-operations.ts'
import { type ComplexTabContext, MAX_EXPONENT, MAX_POINTS } from '../state.ts'
import { decimalSign, polarLatex, polarSign, polarText } from '../writing/forms.ts'
import { createArgandPlane } from './argand-plane.ts'
import { complain, planeAndPanel, planeKeys, textField, wholeField, ZOOM_STEP } from './parts.ts'

/** Numbers of the plane, and one operation on them with its construction. */
export function createArgandTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.argand
  const numbers = createArgandNumbers(saved)
  let isDragging = false
  // From here on the calculator reads these numbers by name, so a change on the plane can make its
  // last answer outdated.
  api.plane.env = numbers.byName

  const plane = createArgandPlane(
    numbers.scene,
    (k, z) => {
      // Set before `place`, whose refresh already has to write plain text.
      isDragging = true
      place(k, z)
    },
    () => {
      // Cleared before the refresh, which replaces the plain text of the drag by typeset formulas.
      isDragging = false
      refresh()
    },
  )
  // There is a row for each number the plane may hold; `refresh` hides those without one. Rows are
  // thus never rebuilt, and a field keeps its focus while numbers change.
  const rows = Array.from({ length: MAX_POINTS }, (_, k) => createRow(ctx, k, { read, select, remove }))
  for (const [k, { input }] of rows.entries())
    saidAs(input, { value: () => (k < VISUAL_OPS[saved.op].takes ? undefined : '') })
  const addButton = iconButton(iconAdd, 'Añadir número')
  addButton.addEventListener('click', add)
  const options = VISUAL_OP_IDS.map((id) => [id, VISUAL_OPS[id].label] as const)
  const operation = saidAs(tgSelect('Operación visual', options, saved.op, choose), { name: 'Operación' })
  const exponent = wholeField('n', 'Exponente n', saved.n, [-MAX_EXPONENT, MAX_EXPONENT], (n) => {
    saved.n = n
    edited()
  })
  const resultLine = createFormula(ctx)
  const explanation = tgNote('')
  const el = planeAndPanel(
    plane,
    h('.cx-head', {}, h('h3', {}, 'Números'), addButton),
    h(
      'ul.cx-numbers',
      { 'aria-label': 'Números del plano' },
      rows.map((row) => row.el),
    ),
    tgRow(operation, exponent),
    h('.tg-out', {}, resultLine.el, explanation),
  )

  const numberOf = (text: string) => evalComplexExpr(text, undefined, { angle: api.getAngle() })
  // Throws for the row to report. The number is stored only once it has been read and found
  // finite, so a refused text leaves the old one in place. Notes on how the text was understood
  // come last, after it has counted.
  function read(k: number, text: string) {
    const z = numberOf(text)
    if (!z.isFinite()) throw new Error('Valor no finito.')
    place(k, z, text)
    plane.reveal()
    for (const note of [...remarksOnAngles(text, api.getAngle()), ...settleParts(text).notes]) ctx.toast(note)
  }
  /** As it was typed, unless an angle in it now means another number. */
  function textOf(k: number, z: ComplexNumber) {
    // `1/3` stays `1/3` as long as it still gives the stored number. An angle typed in degrees
    // stops doing so once the unit is radians, and the number is then written out with six digits.
    const { typed } = saved.points[k]!
    try {
      if (typed && cleanComplex(numberOf(typed)).equals(z)) return typed
    } catch {
      // A saved text may be none any more.
    }
    return formatComplex(z, { digits: 6 }).text
  }
  const polarOf = (z: ComplexNumber) => (isDragging ? polarText : polarLatex)(z, api.getAngle())
  // The row has no sign before an exact polar form, and an approximation sign before a rounded
  // one: the character in a drag, LaTeX otherwise.
  const polarOrNear = (z: ComplexNumber) =>
    (polarSign(z, api.getAngle()) === '=' ? '' : isDragging ? '≈ ' : '\\approx ') + polarOf(z)

  function refresh() {
    const { numbers: all, selected, op, result } = numbers.scene()
    for (const [k, row] of rows.entries()) {
      const z = all[k]
      row.el.hidden = !z
      row.el.ariaCurrent = String(k === selected)
      if (z) row.show(textOf(k, z), polarOrNear(z), isDragging)
    }
    exponent.hidden = saved.op !== 'pow'
    // Signs may be LaTeX, which would show as source in the plain text of a drag; there any sign
    // but `=` becomes the character ≈.
    const before = (sign: string) => (isDragging && sign !== '=' ? '≈' : sign)
    // Zero has no argument and an infinite result no finite modulus, so both go without a polar
    // form.
    const polar =
      result?.isFinite() && result.abs()
        ? ` ${before(polarSign(result, api.getAngle()))} ${polarOf(result)}`
        : ''
    const value = result && formatComplex(result, { digits: 6 })[isDragging ? 'text' : 'latex']
    // An infinite result is not a rounded decimal, so it gets a plain `=`. Without a result,
    // `value` is undefined and the line is emptied.
    const sign = result?.isFinite() ? before(decimalSign(result, 6)) : '='
    resultLine.set(value ? `${sign} ${value.replace('Infinity', '∞')}${polar}` : '', isDragging)
    explanation.textContent = result ? op.explanation : ''
    plane.redraw()
  }
  // For changes that are complete at once. `place` leaves out `reveal` because it runs during
  // drags, where a refitted view would slip away under the pointer.
  function edited() {
    refresh()
    plane.reveal()
    api.persist()
  }
  function select(k: number) {
    numbers.select(k)
    refresh()
  }
  function remove(k: number) {
    numbers.remove(k)
    edited()
  }
  function place(k: number, z: ComplexNumber, typed?: string) {
    numbers.place(k, z, typed)
    refresh()
    api.persist()
  }
  // `numbers.add()` gives a falsy value once the plane is full; that is the signal for the
  // message.
  function add() {
    if (numbers.add()) edited()
    else ctx.toast(`Máximo ${MAX_POINTS} números.`)
  }
  function choose(id: VisualOpId) {
    saved.op = id
    // The menu comes here too, and the select field must then follow the choice.
    operation.set(id)
    edited()
  }

  let isNew = true
  return {
    el,
    render() {
      refresh()
      // The view is fitted on the first render alone; coming back to the tab keeps the user's zoom
      // and position. A later edit may still move it.
      if (isNew) plane.reveal()
      isNew = false
    },
    line: () => rows[numbers.scene().selected]?.input,
    handleKey: planeKeys(el, plane, (action) => {
      const { numbers: all, selected } = numbers.scene()
      const z = all[selected]
      const arrow = ARROWS[action]
      // An arrow key moves the selected number by two snap steps: at 50 pixels per unit, by 0.2.
      // `down` is negated because the imaginary axis points up. Enter goes round the numbers, from
      // the last to the first, and other keys are reported as not handled.
      if (z && arrow)
        place(selected, cleanSum(z, complex(arrow.right, -arrow.down).scale(2 * snapStep(plane.vp.sx))))
      else if (z && action === 'enter') select((selected + 1) % all.length)
      else return false
      return true
    }),
    menu: () => [
      optionsMenu('Operación', options, choose),
      { label: 'Añadir número', run: add },
      { label: 'Vista estándar', run: plane.reset },
      { label: 'Acercar', run: () => plane.zoom(ZOOM_STEP) },
      { label: 'Alejar', run: () => plane.zoom(1 / ZOOM_STEP) },
    ],
    destroy() {
      plane.destroy()
    },
  }
}

/** A number of the list: its field, its polar form and the button that takes it away. */
function createRow(
  ctx: AppContext,
  k: number,
  act: { read(k: number, text: string): void; select(k: number): void; remove(k: number): void },
) {
  // The text that `show` last put into the field. It tells an untouched field from an edited one,
  // both when reading and when showing.
  let written = ''
  const field = textField(`z${k + 1} =`, '', read, { title: `Valor de z${k + 1}` })
  field.input.addEventListener('focus', () => act.select(k))
  const polar = createFormula(ctx)
  const remove = iconButton(iconClose, `Quitar z${k + 1}`)
  remove.dataset.once = ''
  remove.addEventListener('click', () => act.remove(k))

  function read(text: string) {
    // After a drag, the field shows six digits: reading them back would round the number.
    if (text === written) return
    try {
      // On success this comes back through `refresh` to `show` before it returns, so `written` is
      // up to date by then.
      act.read(k, text)
    } catch (error) {
      // `written` stays as it was, so later refreshes leave the refused text alone unless the
      // number itself gets another text.
      complain(ctx, error, field)
      return false
    }
  }
  function show(text: string, polarForm: string, isPlain: boolean) {
    // Else a refused text stays, to be mended.
    if (text !== written) field.set(text)
    written = text
    polar.set(polarForm, isPlain)
  }
  const style = { '--swatch': `var(--plot-${(k % 6) + 1})` }
  return { el: h('li', { style }, field, polar.el, remove), input: field.input, show }
}

/** A formula that is typeset only when it changes. In a drag it is plain text: typesetting would take the frame. */
function createFormula(ctx: AppContext) {
  const el = h('.math')
  let shown = ''
  function set(source: string, isPlain: boolean) {
    // Refreshes come with every drag step and selection; an unchanged formula costs nothing.
    if (source === shown) return
    shown = source
    if (isPlain) el.textContent = source
    else ctx.renderLatex(el, source)
  }
  return { el, set }
}
