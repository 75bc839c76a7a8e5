/*
 * Assembles the command menu of the vectors panel as plain data: labels, nested children and `run`
 * closures that act on the panel's context when an entry is picked. The operation and example
 * entries are mapped from their tables, so a new row in either one appears here by itself. The
 * labels of the view submenu are read from the state while the tree is being built, so it has to
 * be built again to show a later change.
 */
import type { MenuItem } from '../../kit/menu.ts'
import { nameLabels } from './language/names.ts'
import { freezeObject, wouldChainCycle } from './objects/edits.ts'
import { VECTOR_EXAMPLES } from './objects/examples.ts'
import { OPERATION_IDS, VECTOR_OPERATIONS } from './operations/table.ts'
import type { VectorsPanelContext } from './workspace.ts'

export function buildVectorsMenu(
  context: VectorsPanelContext,
  actions: { showHelp(): void; walk(): void },
): MenuItem[] {
  const { model, ctx } = context
  const create = (kind: 'vec' | 'num') => () => {
    context.setZone('list')
    model.create(kind)
  }
  function clear() {
    model.setItems([])
    ctx.toast('Hoja vacía. Deshacer: undo.')
  }
  return [
    { label: 'Nuevo vector', run: create('vec') },
    { label: 'Nuevo número (deslizador)', run: create('num') },
    { label: 'Deshacer (undo)', run: context.travel('undo') },
    { label: 'Rehacer (redo)', run: context.travel('redo') },
    { label: 'Vista', children: viewMenu(context) },
    { label: 'Selección', children: selectionMenu(context) },
    {
      label: 'Operación',
      children: OPERATION_IDS.map((id) => {
        const { title, label } = VECTOR_OPERATIONS[id]
        return { label: `${title} (${label})`, run: () => context.choose(id) }
      }),
    },
    {
      label: 'Ejemplos',
      children: VECTOR_EXAMPLES.map((example) => ({
        label: example.title,
        run: () => context.load(example),
      })),
    },
    { label: 'Ayuda de teclas', run: actions.showHelp },
    { label: '¿Buscas campos vectoriales? → Cálculo vectorial', run: context.openVectorCalculus },
    { label: 'Borrar todo', run: clear },
    { label: 'Recorrer los controles (var)', run: actions.walk },
  ]
}

function viewMenu({ model: { state }, setDim, fit, toggle }: VectorsPanelContext): MenuItem[] {
  // `NoInfer` lets `key` alone fix the type, so `holder` must have a boolean under that very key.
  // One helper thus serves both `state` and the nested `state.style`.
  const setting = <Key extends string>(label: string, holder: Record<NoInfer<Key>, boolean>, key: Key) => ({
    label: `${label}: ${holder[key] ? 'sí' : 'no'}`,
    run: () => toggle(holder, key),
  })
  return [
    state.dim === 2
      ? { label: 'Pasar a 3D', run: () => setDim(3) }
      : { label: 'Pasar a 2D', run: () => setDim(2) },
    { label: 'Ajustar la vista', run: fit },
    setting('Imán a enteros', state, 'snap'),
    setting('Componentes en los ejes', state, 'comps'),
    setting('Etiquetas', state.style, 'labels'),
  ]
}

function selectionMenu({ model, ctx, fitIfNeeded }: VectorsPanelContext): MenuItem[] {
  function chain() {
    // Numbers have no tip to hang from, so a mixed selection chains only its vectors, in the order
    // `model.selected()` gives.
    const ids = model.selected().flatMap(({ id, kind }) => (kind === 'vec' ? id : []))
    if (ids.length < 2) return ctx.toast('Elige al menos dos vectores (círculo de cada fila).')
    model.changeSelected((item) => {
      // With o1, o2, o3 chosen, o2 goes after o1 and o3 after o2. The first vector looks up index
      // -1 and a number, absent from `ids`, -2: both read undefined and fall through.
      const after = ids[ids.indexOf(item.id) - 1]
      if (after) return { ...item, tail: { after } }
      // The first must not hang on one that now hangs on it.
      const closesChain = ids.slice(1).some((id) => wouldChainCycle(model.state.items, id, item.id))
      // If o1 hung on o2 and both are chosen, o1 returns to the origin. A first vector whose tail
      // leads elsewhere keeps it, and the chain starts there.
      return closesChain ? { ...item, tail: null } : item
    })
    fitIfNeeded()
  }
  function remove() {
    // Read before the removal, since the toast names objects that are no longer in the list by
    // then.
    const names = model.selected().map(({ name }) => name)
    if (!names.length) return
    model.remove(model.state.sel)
    ctx.toast(`Borrado ${nameLabels(names)}.`)
  }
  return [
    { label: 'Seleccionar todo', run: () => model.select(model.state.items.map(({ id }) => id)) },
    { label: 'Quitar la selección', run: () => model.select([]) },
    { label: 'Poner cada uno a continuación del anterior', run: chain },
    { label: 'Llevar al origen', run: () => model.changeSelected((item) => ({ ...item, tail: null })) },
    {
      label: 'Fijar (quitar la dependencia)',
      // An object in error has no value to freeze, and `freezeObject` gives it back unchanged.
      run: () => model.changeSelected((item) => freezeObject(item, model.ev(item.id))),
    },
    { label: 'Borrar', run: remove },
  ]
}
