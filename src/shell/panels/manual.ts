import { homeAreas } from '../areas.ts'
import { loadCatalog } from '../catalog/entries.ts'
import type { OverlayHandle, OverlayStack } from '../overlays.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { createScrollRow } from '../ui/scroll-row.ts'
import { VERSION } from '../version.ts'
import { scrollWithArrows } from './help.ts'
import { AUTHORSHIP, CREDITS, MANUAL_TEXTS } from './manual-texts.ts'
import { renderMiniMarkdown } from './markdown.ts'
import { formatFilmTime, type TutorialChapter, type TutorialOptions } from './tutorial.ts'

export interface ManualServices {
  overlays: OverlayStack
  section?: string
  openVideo(options: TutorialOptions): void
  loadChapters(): Promise<TutorialChapter[]>
}

/** The user's manual: a row of section buttons over the text of one section. */
export function openManual({ overlays, section = 'inicio', ...services }: ManualServices): OverlayHandle {
  const content = h('.manual-text', { tabindex: 0 })
  const overlay = overlays.open({
    title: 'Manual de usuario',
    className: 'ov-manual',
    onKey: scrollWithArrows(() => content),
  })
  const openChapter = (options: TutorialOptions) => {
    overlay.close()
    services.openVideo(options)
  }
  const sections = [
    ...MANUAL_TEXTS.map(({ id, label, text }) => ({
      id,
      label,
      render: () => [...renderMiniMarkdown(text), ...(id === 'apps' ? [renderAppList()] : [])],
    })),
    {
      id: 'video',
      label: 'Video tutorial',
      render: () => [renderChapterList(openChapter, services.loadChapters)],
    },
    { id: 'creditos', label: 'Créditos', render: renderCredits },
  ]
  const buttons = sections.map(({ id, label }) =>
    h('button.chip', { type: 'button', onclick: () => show(id) }, label),
  )

  function show(id: string) {
    const index = Math.max(
      0,
      sections.findIndex((candidate) => candidate.id === id),
    )
    buttons.forEach((button, i) => {
      button.setAttribute('aria-pressed', String(i === index))
    })
    content.replaceChildren(...sections[index]!.render())
    content.scrollTop = 0
  }

  const nav = createScrollRow(h('nav', { 'aria-label': 'Secciones del manual' }, buttons))
  nav.el.classList.add('manual-nav')
  overlay.body.append(nav.el, content)
  show(section)
  buttons[0]?.focus({ preventScroll: true })
  return overlay
}

/** The tutorial's chapters with their times; each one opens the tutorial there. */
export function renderChapterList(
  open: (options: TutorialOptions) => void,
  load: () => Promise<TutorialChapter[]>,
): HTMLElement {
  const list = h('ol.manual-chapters', {}, h('li', {}, 'Cargando los capítulos…'))
  load().then(
    (chapters) =>
      list.replaceChildren(
        ...chapters.map(({ n, ch, inicio }) =>
          h(
            'li',
            {},
            h(
              'button.btn',
              { type: 'button', onclick: () => open({ capitulo: n }) },
              `${ch} · ${formatFilmTime(inicio)}`,
            ),
          ),
        ),
      ),
    () => list.replaceChildren(h('li', {}, 'No se pudo cargar la lista de capítulos.')),
  )
  return list
}

/** Every app under its area, as it describes itself in the catalog. */
function renderAppList(): HTMLElement {
  const list = h('div')
  loadCatalog().then((entries) => {
    const lines = homeAreas.flatMap(({ id, name }) => {
      const apps = entries.filter(({ kind, sub }) => kind === 'app' && sub === id)
      return apps.length ? [`## ${name}`, ...apps.map((app) => `- **${app.name}**. ${app.description}`)] : []
    })
    list.append(...renderMiniMarkdown(lines.join('\n')))
  })
  return list
}

function renderCredits() {
  const rows = CREDITS.map(([name, role, licence]) =>
    h('tr', {}, h('th', { scope: 'row' }, name), h('td', {}, role), h('td', {}, licence)),
  )
  const head = ['Nombre', 'Para qué', 'Licencia'].map((title) => h('th', { scope: 'col' }, title))
  return [
    h('p', {}, `Tavelo CAS v${VERSION}`),
    h('h4', {}, 'Créditos'),
    h('.table-scroll', {}, h('table', {}, h('thead', {}, h('tr', {}, head)), h('tbody', {}, rows))),
    h('h4', {}, 'Autoría y derechos de autor'),
    ...renderMiniMarkdown(AUTHORSHIP),
  ]
}
