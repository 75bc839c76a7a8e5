import type { ParamKey } from '../../../../domain/physics/op-amp/configurations.ts'
import { tgError, tgFill, tgNote } from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { enterField } from '../../../../shell/writing/field.ts'
import {
  componentEditor,
  configurationSelect,
  type OpAmpLab,
  opAmpModelPanel,
  signalSourcePanels,
  variantControl,
} from './panels.ts'
import { buildOpAmpSchematic, type SchematicFrame } from './schematic.ts'

/**
 * The choice of a circuit, its schematic and the values of its parts. `onReshape` is told before `onChange` when other
 * parts, inputs or channels have taken the place of the old ones.
 */
export function createCircuitForm(lab: OpAmpLab, onReshape: () => void, onChange: () => void) {
  const [variant, sources, editorPlace, figure] = [h('div'), h('.oa-stack'), h('div'), h('.oa-fig')]
  /** Among the fields: on a phone the oscilloscope is far below them. */
  const failure = h('div')
  let schematic: ReturnType<typeof buildOpAmpSchematic>
  let editor: ReturnType<typeof componentEditor>

  function change() {
    schematic = buildOpAmpSchematic(lab.settings, pick)
    figure.replaceChildren(schematic.el)
    onChange()
  }
  function pick(picked: ParamKey | number) {
    if (typeof picked === 'string') editor.pick(picked)
    else enterField(sources.children[picked]!.querySelector('label:not([hidden]) > input')!)
  }
  function reshape() {
    onReshape()
    editor = componentEditor(lab, change)
    editorPlace.replaceChildren(editor.el)
    tgFill(sources, signalSourcePanels(lab, change))
    change()
  }
  function configure() {
    tgFill(variant, variantControl(lab, reshape))
    reshape()
  }

  return {
    el: h(
      '.oa-stack',
      {},
      configurationSelect(lab, configure),
      variant,
      figure,
      tgNote('Toca un componente del esquema para cambiar su valor; toca un generador para ir a su señal.'),
      editorPlace,
      failure,
      sources,
      opAmpModelPanel(lab, change),
    ),
    /** After another circuit was chosen; also once at the start. */
    configure,
    change,
    setRail: (Vsat: number) => editor.setRail(Vsat),
    animate: (frame: SchematicFrame) => schematic.update(frame),
    refuse: (message?: string) => tgFill(failure, message && tgError(message)),
  }
}
