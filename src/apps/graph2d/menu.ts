/*
 * Builds the graph app's menu from the session and the screen, and loads the gallery examples that
 * it offers. Labels and the choice of entries are fixed when the list is built, while the work
 * waits in each entry's `run`, so a list kept after a change of state shows the old labels.
 * Entries that act on the canvas pass through one wrapper that prepares the screen first. Gallery
 * entries end in a loader that adds the lines, sets sliders and picks a view.
 */
import type { MenuItem } from '../../kit/menu.ts'
import type { AnalysisKind } from './control/analysis.ts'
import type { GraphSession } from './control/session.ts'
import { curveOf, latest } from './control/tracer.ts'
import { ZOOM_STEP, type ZoomPreset } from './control/view-animator.ts'
import { GALLERY, GALLERY_SLIDERS } from './gallery.ts'
import type { GraphScreen } from './views/screen.ts'

/** The menu as things stand now. */
export function menuItems(session: GraphSession, screen: GraphScreen): MenuItem[] {
  const { graph, tracer, analysis, point, view } = session
  // Both are captured here, so the entries that toggle them set the opposite of what held when the
  // menu was built, not of what holds at the click.
  const { table, mode } = graph.settings
  const seeded = graph.rts.filter(({ model }) => model.seeds.length)

  /** The arrows and Enter then work on the graph, and a drawer is out of the way. */
  const onGraph = (label: string, run: () => unknown): MenuItem => ({
    label,
    run() {
      if (screen.isCompact()) screen.showPanel(false)
      screen.focusCanvas()
      // Measuring follows the hiding of the panel and precedes `run`, so that a zoom or a trace
      // starts from the layout as it then is.
      screen.measure()
      run()
    },
  })
  const preset = (label: string, name: ZoomPreset) => onGraph(label, () => view.zoomPreset(name))
  const analyse = (label: string, kind: AnalysisKind) => onGraph(label, () => analysis.run(kind))
  // A gallery item is an array with its name first and its lines after it. Where examples are
  // added, the label also shows the lines, joined with ` · `.
  const examples = (replaces: boolean) =>
    Object.entries(GALLERY).map(([label, items]) => ({
      label,
      children: items.map(([name = '', ...sources]) => ({
        label: replaces ? name : `${name}: ${sources.join(' · ')}`,
        // The name goes along with the lines because the loader looks up the example's sliders by
        // it.
        run: () => loadExample(session, screen, [name, ...sources], replaces),
      })),
    }))

  return [
    {
      label: 'Zoom',
      children: [
        { label: 'Rangos de los ejes (x e y)…', run: screen.openRanges },
        preset('Estándar (−10…10, 1:1)', 'standard'),
        preset('Ajustar a las gráficas', 'fit'),
        preset('Trigonométrico (múltiplos de π)', 'trig'),
        preset('Cuadrado (1:1)', 'square'),
        onGraph('Acercar', () => view.zoomBy(ZOOM_STEP)),
        onGraph('Alejar', () => view.zoomBy(1 / ZOOM_STEP)),
      ],
    },
    onGraph(
      'Traza',
      () => tracer.start() || analysis.show({ message: 'No hay ninguna gráfica que trazar.' }),
    ),
    {
      label: 'Análisis',
      children: [
        analyse('Raíz', 'root'),
        analyse('Extremo (máx/mín)', 'extremum'),
        analyse('Intersección', 'intersection'),
        analyse('∫ Área bajo la curva', 'area'),
        analyse('Área entre f y g', 'between'),
        analyse('Área polar (θ₁ → θ₂)', 'polar-area'),
        analyse('Longitud de arco', 'arclength'),
        onGraph('Animar punto en la curva', () => {
          // The first candidate that `curveOf` accepts wins: the selection, then the curve of the
          // current point, then the latest one drawn. With none, the selection stays as it is and
          // `toggle` receives undefined.
          const curve = [graph.selected, point.current()?.rt, latest(graph.drawn, curveOf)].find(curveOf)
          graph.select(curve ?? graph.selected)
          if (!point.toggle(curve)) analysis.show({ message: 'Hace falta una curva paramétrica o polar.' })
        }),
      ],
    },
    onGraph(table ? 'Ocultar tabla' : 'Tabla de valores', () => graph.setSettings({ table: !table })),
    { label: 'Estilos', run: screen.openStyles },
    {
      label: screen.isPanelShown() ? 'Ocultar expresiones' : 'Mostrar expresiones',
      // Unlike the label, this asks for the panel's state at the click.
      run: () => screen.showPanel(!screen.isPanelShown()),
    },
    {
      label: mode === 'select' ? 'Modo mover lienzo' : 'Modo seleccionar',
      run: () => graph.setSettings({ mode: mode === 'select' ? 'move' : 'select' }),
    },
    { label: 'Galería de ejemplos (reemplaza las gráficas)', children: examples(true) },
    { label: 'Añadir un ejemplo', children: examples(false) },
    {
      label: 'Exportar',
      children: [
        { label: 'Imagen PNG (2×)', run: screen.exporter.exportPNG },
        { label: 'Vectorial SVG', run: screen.exporter.exportSVG },
        { label: 'LaTeX (TikZ + pgfplots)', run: screen.exporter.exportTikZ },
      ],
    },
    ...(seeded.length
      ? [{ label: 'Borrar curvas solución', run: () => seeded.map((rt) => graph.setSeeds(rt, [])) }]
      : []),
  ]
}

/** An example that replaces the graphs also chooses the view: closed shapes fill it, functions get the standard one. */
function loadExample(
  { graph, view, analysis }: GraphSession,
  screen: GraphScreen,
  [name = '', ...sources]: string[],
  replaces: boolean,
) {
  // Removal comes first, so that the naming, the panel and the view below deal with the example's
  // graphs alone.
  if (replaces) graph.remove(...graph.rts)
  // `map` adds every line before `find` looks for an error: one bad line does not stop the later
  // ones, and only the first message is shown.
  const error = graph
    .withFreeNames(sources)
    .map((source) => graph.addExpr(source).error)
    .find(Boolean)
  if (error) analysis.show({ message: error })
  // On a compact screen the panel stays open only if some graph has parameters or is a region;
  // otherwise it would just cover the drawing.
  if (screen.isCompact())
    screen.showPanel(graph.rts.some((rt) => rt.info?.params.length || rt.info?.kind === 'region'))
  if (!replaces) return
  // Sliders are set before the view is chosen, since a fit depends on the shapes at these values.
  // An example without an entry leaves them alone.
  for (const [letter, value] of Object.entries(GALLERY_SLIDERS[name] ?? {}))
    graph.setSlider(letter, { value })
  screen.measure()
  graph.vp.assign(graph.standardView())
  const data = graph.rts.filter(({ info }) => info?.kind === 'scatter')
  // Regions count wherever they stand, but curves only if the first graph is one too: a function
  // followed by a curve keeps the standard view.
  const shapes = graph.rts.filter(
    (rt) => rt.info?.kind === 'region' || (curveOf(rt) && curveOf(graph.rts[0])),
  )
  if (data.length) view.zoomPreset('fit', data)
  else view.zoomPreset(shapes.length ? 'fit-equal' : 'standard', shapes)
}
