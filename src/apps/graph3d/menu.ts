/*
 * Builds the graph's menu as plain data: labels, nested children and run callbacks that call the
 * controller or one of three functions handed in. The settings and the selected item are read
 * once, while the list is built, so labels and actions describe that moment. After a change of
 * either the list has to be built again.
 */
import type { MenuItem } from '../../kit/menu.ts'
import type { Graph3dController } from './controller.ts'
import { type Example, GALLERY } from './gallery.ts'
import { STANDARD_VIEWS } from './scene/orbit.ts'

export function menuItems(
  graph: Graph3dController,
  { openStyles, edit, exportPNG }: Record<'openStyles' | 'edit' | 'exportPNG', () => unknown>,
): MenuItem[] {
  const { proj, autoRotate, mode } = graph.state.settings
  // May be empty; the actions below test it, and they act on this item even if the selection
  // changes while the menu is open.
  const item = graph.selected
  return [
    {
      label: 'Galería de ejemplos (reemplaza la escena)',
      children: gallery((one) => graph.openExample(one)),
    },
    { label: 'Añadir un ejemplo a la escena', children: gallery((one) => graph.addExample(one)) },
    { label: 'Vistas', children: viewItems(graph) },
    {
      label: proj === 'persp' ? 'Proyección ortográfica' : 'Proyección perspectiva',
      run: () => graph.toggle('proj'),
    },
    { label: autoRotate ? 'Detener auto-rotación' : 'Auto-rotación', run: () => graph.toggle('autoRotate') },
    { label: mode === 'contour' ? 'Volver a 3D' : 'Mapa de contorno 2D', run: () => graph.toggle('mode') },
    { label: 'Estilos y caja de recorte…', run: openStyles },
    {
      label: 'Objeto seleccionado',
      children: [
        { label: 'Editar', run: edit },
        {
          label: 'Animar la generación (revolución)',
          // The toast appears in two cases: nothing is selected, or sweep answers something falsy
          // for the item.
          run: () =>
            (item && graph.sweep(item)) || graph.toast('Selecciona un sólido de revolución.', 'info'),
        },
        {
          label: item?.contours ? 'Quitar curvas de nivel' : 'Curvas de nivel proyectadas',
          run: () => item && graph.setStyle(item, { contours: !item.contours }),
        },
        { label: 'Borrar', run: () => item && graph.remove(item) },
      ],
    },
    { label: 'Exportar PNG', run: exportPNG },
    { label: 'Borrar todo', run: () => graph.remove(...graph.state.items) },
    { label: 'Deshacer', run: graph.undo },
  ]
}

export function viewItems(graph: Graph3dController): MenuItem[] {
  return Object.entries(STANDARD_VIEWS).map(([label, view]) => ({
    label,
    run() {
      // A view means nothing on the flat contour map, so the mode is set to 3D before the camera
      // is turned.
      graph.setSettings({ mode: '3d' })
      graph.viewer.setView(view)
    },
  }))
}

/**
 * Wraps each example in a run callback; choose decides whether it replaces the scene or joins it.
 */
const gallery = (choose: (example: Example) => void): MenuItem[] =>
  Object.entries(GALLERY).map(([label, examples]) => ({
    label,
    children: examples.map((example) => ({ label: example.label, run: () => choose(example) })),
  }))
