/*
 * Turns a list of elements into explained steps: a ranking by electronegativity, the verdict on a
 * bond between the two extremes, and the group and period they share. ObservationsOn joins the
 * parts, bonding supplies the first two steps or none, and bondBetween words the verdict.
 */
import { valenceElectrons } from '../../../domain/chemistry/elements/configuration.ts'
import type { ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import { isMetal } from '../../../domain/chemistry/elements/families.ts'
import { formatSignificant } from '../../../domain/chemistry/numbers.ts'
import type { ExplainedStep } from '../results.ts'

/** What can be said of several elements together: how they would bond, and what their places share. */
export function observationsOn(elements: ElementRecord[]): ExplainedStep[] {
  if (elements.length < 2) return []
  // Null means both that the values differ and that the common value is null. Two lanthanides,
  // whose group is null, therefore get no step about a group.
  const shared = (read: (element: ElementRecord) => number | null) =>
    new Set(elements.map(read)).size === 1 ? read(elements[0]!) : null
  const steps = bonding(elements)
  const [group, period] = [shared(({ grupo }) => grupo), shared(({ periodo }) => periodo)]
  if (group) {
    // Helium has 2 valence electrons and neon 8, so a shared group does not prove equal counts.
    const likeness =
      shared(({ z }) => valenceElectrons(z)) === null
        ? 'Configuraciones externas parecidas'
        : 'Mismo número de electrones de valencia'
    steps.push({
      txt: `Todos son del grupo ${group}`,
      nota: `${likeness}: por eso se parecen tanto en cómo reaccionan. Bajando por el grupo, en general, el átomo es más grande y la electronegatividad baja.`,
    })
  }
  if (period) {
    steps.push({
      txt: `Todos son del periodo ${period}`,
      nota: 'Misma última capa. Hacia la derecha el núcleo tira más de los electrones: en general, el átomo se encoge y la electronegatividad sube.',
    })
  }
  return steps
}

function bonding(elements: ElementRecord[]): ExplainedStep[] {
  // Filter makes a new array, so sorting leaves the caller's order of columns alone.
  const ranked = elements
    .filter(({ electronegatividad }) => electronegatividad !== null)
    .sort((a, b) => b.electronegatividad! - a.electronegatividad!)
  if (ranked.length < 2) return []
  const [first, last] = [ranked[0]!, ranked.at(-1)!]
  // Rounding removes binary noise before the limits are tested: 2.2 - 1.8 comes out slightly above
  // 0.4 and would otherwise pass for polar.
  const difference = Number((first.electronegatividad! - last.electronegatividad!).toFixed(2))
  return [
    {
      txt: ranked
        .map(({ simbolo, electronegatividad }) => `${simbolo} (${formatSignificant(electronegatividad, 3)})`)
        .join('  >  '),
      nota: 'De más a menos electronegativo. En un enlace entre dos de ellos, los electrones se van hacia el de la izquierda. Entre un metal y un no metal, si la diferencia pasa de 1,7 el enlace se considera IÓNICO; por debajo, covalente polar.',
    },
    {
      txt: `Δ(electronegatividad) entre ${first.simbolo} y ${last.simbolo} = ${difference}`,
      nota: bondBetween([first, last], difference),
    },
  ]
}

/**
 * The order of the tests matters. Two metals and noble gases are settled by family first, so that
 * caesium with xenon is not judged by the difference alone.
 */
function bondBetween(pair: ElementRecord[], difference: number): string {
  const metals = pair.filter(({ familia }) => isMetal(familia)).length
  if (metals === 2)
    return 'Los dos son metales: el enlace entre ellos sería metálico, sea cual sea la diferencia.'
  if (pair.some(({ familia }) => familia === 'noble')) {
    return 'Un gas noble casi nunca forma enlaces, y los pocos que forma son covalentes.'
  }
  if (difference > 1.7) {
    return metals
      ? 'Pasa de 1,7: el enlace entre esos dos sería iónico.'
      : 'Pasa de 1,7, pero ninguno de los dos es un metal: covalente muy polar.'
  }
  if (difference > 0.4) return 'Entre 0,4 y 1,7: covalente polar.'
  // Exactly 0.4 lands here too, and gets «No pasa de» instead of «Menos de».
  return `${difference < 0.4 ? 'Menos de' : 'No pasa de'} 0,4: covalente apolar.`
}
