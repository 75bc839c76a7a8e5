/** A state to go back to, and what the change that followed it was called. */
export interface Step {
  snap: string
  label: string
}

const CAPACITY = 50

export class EditHistory {
  private past: Step[] = []
  private future: Step[] = []

  get canUndo(): boolean {
    return this.past.length > 0
  }

  get canRedo(): boolean {
    return this.future.length > 0
  }

  push(snap: string, label: string): void {
    this.future = []
    if (this.past.at(-1)?.snap !== snap) this.past = [...this.past, { snap, label }].slice(-CAPACITY)
  }

  /** Never gives a state equal to the current one. */
  undo(current: string): Step | undefined {
    while (this.past.at(-1)?.snap === current) this.past.pop()
    return travel(this.past, this.future, current)
  }

  redo(current: string): Step | undefined {
    return travel(this.future, this.past, current)
  }
}

function travel(from: Step[], to: Step[], current: string) {
  const step = from.pop()
  if (step) to.push({ snap: current, label: step.label })
  return step
}
