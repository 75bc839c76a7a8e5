import { formatComplex } from '../../../engines/complex/format.ts'
import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import { cleanComplex, cleanSum } from '../../../kit/complex/functions.ts'
import { type TgTab, tgNote, tgRow, tgSelect } from '../../../kit/frames/tool-frame.ts'
import { ARROWS } from '../../../kit/keys.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconButton, iconClose } from '../../../shell/ui/icons.ts'
import { snapStep, VISUAL_OP_IDS, VISUAL_OPS, type VisualOpId } from '../mathematics/visual-operations.ts'
import { type ComplexTabContext, MAX_EXPONENT, MAX_POINTS } from '../state.ts'
import { polarLatex, polarText } from '../writing/forms.ts'
import { type ArgandScene, createArgandPlane } from './argand-plane.ts'
import { complain, planeAndPanel, planeKeys, textField, wholeField, ZOOM_STEP } from './parts.ts'

/** Numbers of the plane, and one operation on them with its construction. */
export function createArgandTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.argand
  let selected = 0
  let isDragging = false
  const numbers = () => saved.points.map(({ re, im }) => complex(re, im))
  api.plane.env = () => new Map(numbers().map((z, k) => [`z${k + 1}`, z]))

  function scene(): ArgandScene {
    const [all, op, { n }] = [numbers(), VISUAL_OPS[saved.op], saved]
    const result = all.length >= op.takes ? cleanComplex(op.apply(all[0]!, all[1]!, n)) : undefined
    return { numbers: all, selected, op, n, result }
  }

  const plane = createArgandPlane(
    scene,
    (k, z) => {
      isDragging = true
      place(k, z)
    },
    () => {
      isDragging = false
      refresh()
    },
  )
  const rows = Array.from({ length: MAX_POINTS }, (_, k) => createRow(k))
  const addButton = iconButton(iconAdd, 'Añadir número')
  addButton.addEventListener('click', add)
  const options = VISUAL_OP_IDS.map((id) => [id, VISUAL_OPS[id].label] as const)
  const operation = tgSelect('Operación visual', options, saved.op, choose)
  const exponent = wholeField('n', 'Exponente n', saved.n, [-MAX_EXPONENT, MAX_EXPONENT], 0, (n) => {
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

  function createRow(k: number) {
    let written = ''
    const field = textField(`z${k + 1}`, '', read, { title: `Valor de z${k + 1}` })
    field.input.addEventListener('focus', () => select(k))
    const polar = createFormula(ctx)
    const remove = iconButton(iconClose, `Quitar z${k + 1}`)
    remove.addEventListener('click', () => {
      saved.points.splice(k, 1)
      selected = 0
      edited()
    })
    const el = h('li', { style: { '--swatch': `var(--plot-${(k % 6) + 1})` } }, field, polar.el, remove)

    function read(text: string) {
      // The field shows six digits: reading them back would round the number.
      if (text === written) return
      try {
        const z = evalComplexExpr(text, undefined, { angle: api.getAngle() })
        if (!z.isFinite()) throw new Error('Valor no finito.')
        written = ''
        place(k, z)
        plane.reveal()
      } catch (error) {
        complain(ctx, error, field)
      }
    }
    function show(z?: ComplexNumber) {
      el.hidden = !z
      el.ariaCurrent = String(k === selected)
      const text = z ? formatComplex(z, { digits: 6 }).text : ''
      if (text !== written) field.set(text)
      written = text
      if (z) polar.set(polarOf(z), isDragging)
    }
    return { el, input: field.input, show }
  }

  const polarOf = (z: ComplexNumber) => (isDragging ? polarText : polarLatex)(z, api.getAngle())

  function refresh() {
    const { numbers, op, result } = scene()
    for (const [k, row] of rows.entries()) row.show(numbers[k])
    exponent.hidden = saved.op !== 'pow'
    const polar = result?.isFinite() && result.abs() ? ` = ${polarOf(result)}` : ''
    const value = result && formatComplex(result, { digits: 6 })[isDragging ? 'text' : 'latex']
    resultLine.set(value ? `= ${value.replace('Infinity', '∞')}${polar}` : '', isDragging)
    explanation.textContent = result ? op.explanation : ''
    plane.redraw()
  }
  function edited() {
    refresh()
    plane.reveal()
    api.persist()
  }
  function select(k: number) {
    selected = k
    refresh()
  }
  function place(k: number, z: ComplexNumber) {
    const { re, im } = cleanComplex(z)
    saved.points[k] = { re, im }
    select(k)
    api.persist()
  }
  function add() {
    const count = saved.points.length
    if (count >= MAX_POINTS) return ctx.toast(`Máximo ${MAX_POINTS} números.`)
    place(count, complex(-1 - 0.5 * count, 1))
    plane.reveal()
  }
  function choose(id: VisualOpId) {
    saved.op = id
    operation.set(id)
    edited()
  }

  let isNew = true
  return {
    el,
    render() {
      refresh()
      if (isNew) plane.reveal()
      isNew = false
    },
    mainField: () => rows[selected]?.input,
    handleKey: planeKeys(el, plane, (action) => {
      const z = numbers()[selected]
      const arrow = ARROWS[action]
      if (z && arrow)
        place(selected, cleanSum(z, complex(arrow.right, -arrow.down).scale(2 * snapStep(plane.vp.sx))))
      else if (z && action === 'enter') select((selected + 1) % saved.points.length)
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

/** A formula that is typeset only when it changes. In a drag it is plain text: typesetting would take the frame. */
function createFormula(ctx: AppContext) {
  const el = h('.math')
  let shown = ''
  function set(source: string, isPlain: boolean) {
    if (source === shown) return
    shown = source
    if (isPlain) el.textContent = source
    else ctx.renderLatex(el, source)
  }
  return { el, set }
}
