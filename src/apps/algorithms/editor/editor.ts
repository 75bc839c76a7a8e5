import type { AppContext } from '../../../shell/apps/contract.ts'
import type { Writing } from '../../../shell/writing/writing.ts'
import { type Dialog, ListDialog, type ListOptions } from '../dialogs/dialogs.ts'
import { allBlocks, armsOf, findBlock } from '../program/blocks.ts'
import type { ProgramEntry, ProgramLibrary } from '../program/library.ts'
import { programNames } from '../program/program.ts'
import type { RunOutcome, RunResult } from '../run/run.ts'
import { readAsBlock } from '../text/written-line.ts'
import type { ChoiceDescriptor } from './fields/descriptors.ts'
import { type Caret, FieldEditor } from './fields/field-editor.ts'
import { createPalette } from './fields/palette.ts'
import { paletteOf } from './fields/palettes.ts'
import { EditHistory } from './history.ts'
import { listStops, type StopInfo, stopHelp } from './stops.ts'
import { BlockTree } from './tree/tree.ts'

/** A hint belongs to the open dialog, and goes with it. */
export type StatusKind = 'info' | 'ok' | 'warn' | 'error' | 'hint'

export interface EditorSetting {
  ctx: AppContext
  programs: ProgramLibrary
  writing: Writing
  dialogHost: HTMLElement
  status(text: string, kind?: StatusKind): void
  /** Shows again what stood there before the hints. */
  endHints(): void
  /** The program, the history or the result has changed. */
  onChange(): void
  onSelect(stop: StopInfo): void
  /** Gives the focus back to the open tab. */
  refocus(): void
}

interface Change {
  /** What undoing it is called. */
  label: string
  /** The row to select afterwards. */
  select?: string
}

/** One program of the library on the screen: its selected row, the field being written, its history, its last run. */
export class BlockEditor {
  readonly ctx: AppContext
  readonly programs: ProgramLibrary
  readonly status: EditorSetting['status']
  readonly tree = new BlockTree()
  readonly fe: FieldEditor
  readonly palette = createPalette((latex) => this.fe.insertLatex(latex))
  entry: ProgramEntry
  history = new EditHistory()
  stops = new Map<string, StopInfo>()
  /** The field of the selected row that is open, and the element that it has displaced. */
  editing?: { index: number; slot: Element }
  outcome?: RunOutcome
  /** The program has changed since `outcome`. */
  stale = false
  dialog?: Dialog
  private sel = ''

  constructor(private readonly setting: EditorSetting) {
    this.ctx = setting.ctx
    this.programs = setting.programs
    this.status = setting.status
    this.fe = new FieldEditor(setting.writing)
    this.entry = this.programs.current()
  }

  get stop(): StopInfo {
    return this.stops.get(this.sel)!
  }

  /** That of the last run, fresh or not. */
  get result(): RunResult | undefined {
    return this.outcome && 'res' in this.outcome ? this.outcome.res : undefined
  }

  names(): string[] {
    const { vars, functions } = programNames(this.entry.prog)
    return [...vars, ...functions]
  }

  /** Opens another program, with no history and no result. */
  load(entry: ProgramEntry): void {
    this.cancelEdit()
    Object.assign(this, { entry, sel: '', outcome: undefined, stale: false, history: new EditHistory() })
    this.render()
    this.setting.onChange()
  }

  /** Another window has changed the programs. The field that is being written stays open, also if its block was removed there. */
  takeOver(): void {
    const { editing, sel, stop } = this
    this.programs.load()
    const entry = this.programs.current()
    if (editing) {
      this.fe.host.replaceWith(editing.slot)
      if (stop.node && !findBlock(entry.prog, stop.node.id)) entry.prog.cuerpo.push(stop.node)
    }
    const outcome = entry.id === this.entry.id ? this.outcome : undefined
    const stale = Boolean(outcome)
    Object.assign(this, { entry, outcome, stale, history: new EditHistory(), editing: undefined })
    this.render()
    this.setting.onChange()
    const field = this.stops.get(sel)?.fields[editing?.index ?? -1]
    const slot = editing && this.tree.slot(sel, editing.index)
    if (!editing || !slot || !field || field.kind === 'choice') return
    slot.replaceWith(this.fe.host)
    this.editing = { index: editing.index, slot }
    this.fe.goOn(field)
  }

  showOutcome(outcome: RunOutcome): void {
    this.outcome = outcome
    this.stale = false
    this.render()
    this.setting.onChange()
  }

  /** An unknown key does nothing. Unless `quiet`, the status line tells what the row is for. */
  select(key = this.sel, { quiet = false } = {}): void {
    const stop = this.stops.get(key)
    if (!stop) return
    this.sel = key
    this.setting.onSelect(stop)
    const error = this.stale ? undefined : this.result?.error
    const isAtFault = stop.node && [stop.node, ...armsOf(stop.node)].some(({ id }) => id === error?.bloque)
    if (!quiet) this.status(isAtFault ? `⚠ ${error!.msg}` : stopHelp(stop), isAtFault ? 'error' : 'info')
    this.tree.select(stop)
  }

  /** Unfolds what hides a block, a branch or a case, and selects its row. False when the program has no such thing. */
  reveal(id: string): boolean {
    const { prog, plegados } = this.entry
    const found = findBlock(prog, id)
    if (!found) return false
    const hiding: string[] = []
    for (let { parent } = found; parent; parent = findBlock(prog, parent.id)!.parent) hiding.push(parent.id)
    if (hiding.some((id) => plegados.includes(id)))
      this.setFolds(plegados.filter((id) => !hiding.includes(id)))
    this.select([`b:${id}`, `a:${id}`, `b:${found.parent?.id}`].find((key) => this.stops.has(key)))
    return true
  }

  isFolded(id: string): boolean {
    return this.entry.plegados.includes(id)
  }

  toggleFold(id: string, folded = !this.isFolded(id)): void {
    if (folded === this.isFolded(id)) return
    // The selected row may be about to disappear.
    this.sel = `b:${id}`
    const others = this.entry.plegados.filter((other) => other !== id)
    this.setFolds(folded ? [...others, id] : others)
  }

  /** Makes one step of the history out of whatever `mutate` does to the program or its test values. */
  change(mutate: () => unknown, change: Change): void {
    this.tryChange(() => void mutate(), change)
  }

  /** As `change`, for a `mutate` that may leave everything as it was and give its reason instead. */
  tryChange(mutate: () => string | null | undefined, { label, select }: Change): string | null {
    const before = this.snap()
    const problem = mutate()
    if (problem) return problem
    this.cancelEdit()
    if (this.snap() === before) return null
    this.history.push(before, label)
    this.sel = select ?? this.sel
    this.saved()
    return null
  }

  undo(redo = false): void {
    this.cancelEdit()
    const step = redo ? this.history.redo(this.snap()) : this.history.undo(this.snap())
    if (step) {
      Object.assign(this.entry, JSON.parse(step.snap))
      this.saved()
      this.status(`${redo ? 'Rehecho' : 'Deshecho'}: ${step.label}.`)
      return
    }
    const removed = redo ? null : this.programs.bringBack()
    if (removed) {
      this.load(removed)
      this.status(`Deshecho: Borrar «${removed.prog.nombre}».`)
    } else this.status(`No hay nada que ${redo ? 'rehacer' : 'deshacer'}.`)
  }

  /** True when the field, or its list of choices, is open. */
  startEdit(key: string, index = 0, caret: Caret = 'end'): boolean {
    if (this.editing?.index === index && key === this.sel) return true
    if (!this.finishEdit()) return false
    this.select(key)
    const field = this.stops.get(key)?.fields[index]
    const slot = this.tree.slot(key, index)
    if (!field || !slot) return false
    if (field.kind === 'choice') {
      this.openChoice(field)
      return true
    }
    this.editing = { index, slot }
    slot.replaceWith(this.fe.host)
    try {
      this.fe.open(field, this.names(), caret)
    } catch (error) {
      console.error('[algoritmos] no se pudo abrir el campo', error)
      this.cancelEdit()
      this.status('⚠ No se pudo abrir el campo para escribir.', 'error')
      return false
    }
    this.palette.show(paletteOf(field))
    const converts = this.stop.node?.t === 'linea' ? ' · tab convierte «si», «para»…' : ''
    this.status(`${field.label} · OK acepta · esc vuelve a los bloques${converts}`)
    this.fe.host.scrollIntoView({ block: 'nearest' })
    return true
  }

  /** Accepts the open field. False when it cannot be read: it stays open, and the status line says why. */
  finishEdit(): boolean {
    if (!this.editing) return true
    const label = EDIT_LABELS[this.sel] ?? 'Editar programa'
    const { node } = this.stop
    const store = () => {
      const problem = this.fe.store()
      if (!problem && node?.t === 'linea') readAsBlock(this.entry.prog, node)
      return problem
    }
    const problem = this.tryChange(store, { label })
    if (problem) this.status(`⚠ ${problem}`, 'error')
    else this.select()
    return !problem
  }

  cancelEdit(): void {
    if (!this.editing) return
    const { slot } = this.editing
    this.editing = undefined
    if (!this.dialog) this.tree.focus()
    this.fe.host.before(slot)
    this.fe.close()
    this.palette.show([])
  }

  /** A field that is open stays so, and gets the focus back when the dialog closes. */
  openDialog<Opened extends Dialog>(open: (host: HTMLElement, close: () => void) => Opened): Opened {
    this.dialog?.el.remove()
    const dialog = open(this.setting.dialogHost, () => {
      dialog.el.remove()
      if (this.dialog !== dialog) return
      this.dialog = undefined
      this.setting.endHints()
      this.setting.refocus()
    })
    this.dialog = dialog
    return dialog
  }

  /** A list that closes before its choice is carried out. */
  openList({ onPick, ...options }: Omit<ListOptions, 'onClose'>): void {
    this.openDialog((host, onClose) =>
      ListDialog(host, {
        ...options,
        onClose,
        onPick(index) {
          onClose()
          onPick(index)
        },
      }),
    )
  }

  openChoice({ label, options }: ChoiceDescriptor): void {
    this.openList({
      title: label,
      items: options,
      onPick: (index) => this.change(options[index]!.choose, { label }),
    })
  }

  private render() {
    const { entry, outcome, stale } = this
    const folded = new Set(entry.plegados)
    const was = [...this.stops.keys()].indexOf(this.sel)
    this.stops = listStops(entry, folded, (name) => this.programs.nameProblem(entry.id, name))
    this.tree.draw(this.stops, { prog: entry.prog, folded, outcome, stale }, this.names())
    if (!this.stops.has(this.sel)) {
      // After an undo the selection stays where the change was, not at the top of a long program.
      const keys = [...this.stops.keys()]
      this.sel =
        was >= 0
          ? keys[Math.min(was, keys.length - 1)]!
          : (keys.find((key) => key.startsWith('b:')) ?? 'head')
    }
    this.select()
  }

  private setFolds(ids: string[]) {
    const existing = new Set(allBlocks(this.entry.prog.cuerpo).map(({ id }) => id))
    this.programs.setFolds(
      this.entry.id,
      ids.filter((id) => existing.has(id)),
    )
    this.render()
  }

  private snap(): string {
    return JSON.stringify({ prog: this.entry.prog, prueba: this.entry.prueba })
  }

  private saved() {
    this.programs.update(this.entry.id, this.entry)
    this.stale = Boolean(this.outcome)
    this.render()
    this.setting.onChange()
  }
}

const EDIT_LABELS: Partial<Record<string, string>> = { doc: 'Descripción', head: 'Firma del programa' }
