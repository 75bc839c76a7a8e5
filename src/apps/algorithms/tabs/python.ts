import './run-views.css'
import { ExternalLink } from 'lucide'
import { textButton } from '../../../kit/frames/controls.ts'
import { ARROWS } from '../../../kit/keys.ts'
import { appRegistry } from '../../../shell/apps/registry.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconCopy, iconElement, iconWarning } from '../../../shell/ui/icons.ts'
import { BUILT_INS, KEYWORDS } from '../python/fragment.ts'
import { toPython } from '../python/script.ts'
import type { AlgorithmsTab, TabContext } from './tab.ts'

const SCROLL_STEP = 48

export function createPythonTab({ ctx }: TabContext): AlgorithmsTab {
  const label = h('span', {}, 'Copiar')
  const copyButton = textButton([iconElement(iconCopy, { size: 15 }), label], copy, {
    title: 'Copiar el código',
    'aria-label': 'Copiar el código',
  })
  const openButton = textButton([iconElement(ExternalLink, { size: 15 }), 'Abrir en Programación'], open, {
    primary: true,
    title: 'Abrir este código como un archivo nuevo en la app Programación',
  })
  const noteList = h('ul.alg-python-notes', { 'aria-label': 'Lo que no se traduce exacto' })
  const listing = h('pre', { tabindex: 0, 'aria-label': 'El programa en Python' })
  const scroller = h('.alg-python-page', {}, noteList, listing)
  let script = { code: '', notes: [] as string[] }
  let name = ''
  let translated = ''
  let timer: number | undefined

  async function copy() {
    if (!(await copyToClipboard(script.code)))
      return ctx.toast('No se pudo copiar: selecciona el texto y usa Ctrl+C.', 'error')
    label.textContent = '¡Copiado!'
    clearTimeout(timer)
    timer = window.setTimeout(() => label.replaceChildren('Copiar'), 1500)
  }

  function open() {
    const reason = appRegistry.blockReason('program')
    if (reason) return ctx.toast(`Programación está bloqueada (${reason}).`, 'error')
    ctx.bus.emit('program:open', { code: script.code, name: `${name}.py` })
    ctx.bus.emit('app:open', { id: 'program' })
  }

  return {
    el: h(
      'section.alg-python',
      { 'aria-label': 'El programa como Python' },
      h('.alg-bar', {}, copyButton, openButton),
      scroller,
    ),
    help: 'Python: ▲ ▼ ◀ ▶ desplaza · shift + ans copia · menu lo abre en Programación',
    update({ prog, angle, library, prueba }) {
      const inputs = JSON.stringify([prog, angle, library, prueba])
      if (inputs === translated) return
      translated = inputs
      name = prog.nombre.trim() || 'algoritmo'
      try {
        script = toPython(prog, { angle, library, prueba })
      } catch (error) {
        script = { code: '', notes: [`No se pudo traducir: ${(error as Error).message}`] }
      }
      listing.replaceChildren(...highlightPython(script.code))
      noteList.replaceChildren(
        ...script.notes.map((note) => h('li', {}, iconElement(iconWarning, { size: 12 }), note)),
      )
      noteList.hidden = !script.notes.length
      copyButton.disabled = openButton.disabled = !script.code
    },
    menu: () => [
      { label: 'Abrir en Programación', run: () => openButton.click() },
      { label: 'Copiar el código', run: () => copyButton.click() },
    ],
    onShow: () => listing.focus({ preventScroll: true }),
    onKey({ action = '' }) {
      const scroll = ARROWS[action]
      if (scroll) scroller.scrollBy(scroll.right * SCROLL_STEP, scroll.down * SCROLL_STEP)
      else if (action === 'copy') copyButton.click()
      return !!scroll || action === 'copy'
    },
  }
}

const PIECES = /(#.*|""".*"""|f?"(?:\\.|[^"\\\n])*"|\d[\d.]*(?:e[-+]?\d+)?j?|[\p{L}_][\p{L}\d_]*)/u

function highlightPython(code: string): (string | HTMLElement)[] {
  return code.split(PIECES).map((piece, k, all) => {
    const looks = {
      comment: piece[0] === '#',
      string: /^f?"/.test(piece),
      number: /^\d/.test(piece),
      keyword:
        KEYWORDS.has(piece) ||
        (/^(?:match|case)$/.test(piece) && /\n +$/.test(all[k - 1]!) && !/^ =/.test(all[k + 1]!)),
      function: BUILT_INS.has(piece) || all[k - 2] === 'def',
    }
    const look = k % 2 && Object.entries(looks).find(([, fits]) => fits)?.[0]
    return look ? h('span', { 'data-look': look }, piece) : piece
  })
}
