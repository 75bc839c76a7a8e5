import { isOfThisProblem } from '../../../shell/writing/problem.ts'

/**
 * Whoever writes 300 and then chooses K means 300 K. A number has the unit that is chosen after it, unless one was chosen for its
 * problem before. Once something else is written, it keeps its size in any other.
 */
export function createLaterUnits<Name>() {
  /** The numbers, each with the control that its unit is chosen with. */
  const open = new Map<Name, HTMLElement>()
  const chosen = new Set<HTMLElement>()
  return {
    /** At the latest when a number is taken: `units` is left out where it has a unit of its own. */
    written(name: Name, units?: HTMLElement) {
      for (const [other, its] of open) if (chosen.has(its)) open.delete(other)
      chosen.clear()
      if (!units) open.delete(name)
      else if (!isOfThisProblem(units)) open.set(name, units)
    },
    /** Gives the numbers that are in the unit that is chosen now. One that `canBe` none of that unit keeps its size from now on. */
    choose(units: HTMLElement, canBe: (name: Name) => boolean = () => true): Name[] {
      chosen.add(units)
      for (const [name, its] of open) if (its === units && !canBe(name)) open.delete(name)
      return [...open].filter(([, its]) => its === units).map(([name]) => name)
    },
  }
}
