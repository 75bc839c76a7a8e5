import { createSavedState } from '../../kit/frames/saved-state.ts'
import type { TabPage } from '../../kit/frames/tabbed-screen.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { currentSettings } from '../../shell/settings.ts'
import { messageOf } from './algebra/error.ts'
import { nameLabels } from './language/names.ts'
import { changeDimension } from './objects/edits.ts'
import { buildExample, type VectorsAppExample } from './objects/examples.ts'
import { VectorObjectModel } from './objects/model.ts'
import { ask, followRecord } from './objects/question.ts'
import type { OperationResult } from './operations/result.ts'
import { type OperationId, operandNames, runVectorOperation } from './operations/table.ts'
import type { VectorScene } from './scene/primitives.ts'
import { buildVectorScene } from './scene/scene.ts'
import { schema, type Zone } from './state.ts'

/** What the panels, the views and the menu share. */
export type VectorsPanelContext = ReturnType<typeof createWorkspace>

/** One zone of the app. */
export interface Panel extends TabPage {
  /** Shows the state as it is now. Only the open panel is asked to. */
  render(): void
  /** Sees a key before the focused field does. */
  navField?(key: KeyEvent): boolean
  key(key: KeyEvent): boolean
}

/** What the workspace asks of the screen that shows it. */
interface Screen {
  render(): void
  redraw(): void
  setZone(zone: Zone): void
  fit(): void
  fitIfNeeded(): void
}

const ANIMATION_MS = 1600

/** The objects, the chosen operation and the clock of its construction. */
export function createWorkspace(ctx: AppContext, screen: Screen) {
  const saved = createSavedState(ctx.store, 'vectors', schema, 300)
  const { state, persist, close } = saved
  const model = new VectorObjectModel(state, persist, () => currentSettings().angle, refresh)
  let outcome: { res?: OperationResult; error?: string } | undefined
  let scene: VectorScene | undefined
  let progress = 1
  let frame = 0

  /** After any change of the state. */
  function refresh() {
    outcome = undefined
    scene = undefined
    persist()
    screen.render()
    screen.redraw()
  }

  function opState() {
    if (outcome) return outcome
    model.findOperands()
    try {
      outcome = { res: runVectorOperation(state.op, model.env()) }
    } catch (error) {
      outcome = { error: messageOf(error) }
    }
    return outcome
  }

  function showMoment(t: number) {
    cancelAnimationFrame(frame)
    progress = t
    scene = undefined
    screen.redraw()
  }

  function animate() {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return showMoment(1)
    const began = performance.now()
    const tick = () => {
      showMoment(Math.min(1, (performance.now() - began) / ANIMATION_MS))
      if (progress < 1) frame = requestAnimationFrame(tick)
    }
    tick()
  }

  /** After the user has changed the operation or an operand. */
  function runOp() {
    refresh()
    screen.fitIfNeeded()
    animate()
  }

  function setZone(zone: Zone) {
    if (zone !== state.zone) screen.setZone(zone)
  }

  return {
    ctx,
    model,
    close,
    refresh,
    opState,
    animate,
    runOp,
    setZone,
    fit: screen.fit,
    fitIfNeeded: screen.fitIfNeeded,
    finishAnimation: () => showMoment(1),
    travel: (direction: 'undo' | 'redo') => () => ctx.bus.emit('app:travel', { direction }),
    takeOver() {
      saved.takeOver()
      // The operands are in the record, what led to them is not.
      ask(state, operandNames(state.op).filter(Boolean))
      followRecord(state)
      model.recompute()
    },
    openVectorCalculus: () => ctx.bus.emit('app:open', { id: 'vector' }),

    scene(): VectorScene {
      scene ??= buildVectorScene(model, state.zone === 'ops' ? opState().res : undefined, progress)
      return scene
    },

    /** What was typed into a field for one number, or for several, as it is to be kept. */
    typed(field: string, text: string, numbers = [text]): string {
      const { settled, notes } = model.type(field, text, numbers)
      for (const note of notes) ctx.toast(note)
      return settled
    },

    toggle<Key extends string>(holder: Record<NoInfer<Key>, boolean>, setting: Key) {
      holder[setting] = !holder[setting]
      refresh()
    },

    choose(id: OperationId) {
      state.op.id = id
      setZone('ops')
      runOp()
    },

    setDim(dim: 2 | 3) {
      if (dim === state.dim) return
      const { items, kept } = changeDimension(state.items, dim)
      state.dim = dim
      model.setItems(items)
      if (!kept.length) return
      const n = kept.length > 1 ? 'n' : ''
      ctx.toast(
        `${nameLabels(kept)} tiene${n} z ≠ 0: se conserva${n} en 3D (tres casillas) y en el plano se dibuja${n} su proyección en xy (discontinua).`,
      )
    },

    load(example: VectorsAppExample) {
      const items = buildExample(example)
      Object.assign(state.op, structuredClone(example.op), { chosen: {} })
      ask(state, operandNames(state.op))
      state.dim = example.dim
      state.sel = operandNames(state.op).map((name) => items.find((item) => item.name === name)!.id)
      model.setItems(items)
      setZone('ops')
      screen.fit()
      animate()
      ctx.toast(`Ejemplo: ${example.title}`)
    },
  }
}
