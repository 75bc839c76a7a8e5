/*
 * Chooses the expected ion of an element, with a Spanish explanation, by going down a ladder of
 * cases where the first match returns. The order matters: exceptions and whole families come
 * first, and the plain rule of losing or gaining electrons to reach an octet serves only for what
 * is left. Where no single charge can be given, the text says so and the charge is null.
 */
import { valenceElectrons } from './elements/configuration.ts'
import type { ElementRecord } from './elements/elements.ts'
import { prettyFormula } from './formula.ts'

export interface TypicalIon {
  txt: string
  /** Null when no single charge follows from the element's place. */
  carga: number | null
  porque: string
}

/** The ion that an element's place in the table leads one to expect, and why. */
export function typicalIon({ z, simbolo, familia, bloque }: ElementRecord): TypicalIon {
  const v = valenceElectrons(z)
  // A charge of 2 is written ^2+ and one of −1 just ^-, with the number left out. Zero would come
  // out with a minus sign, so the noble gases bring their own text.
  const written = (charge: number) =>
    prettyFormula(`${simbolo}^${Math.abs(charge) === 1 ? '' : Math.abs(charge)}${charge > 0 ? '+' : '-'}`)
  const ion = (carga: number, porque: string, txt = written(carga)) => ({ txt, carga, porque })
  // For the cases that do not settle on one charge; callers must expect the null.
  const open = (txt: string, porque: string) => ({ txt, carga: null, porque })

  if (z > 103) {
    return open(
      '—',
      'De este elemento se han fabricado unos pocos átomos, que se desintegran enseguida: apenas hay química medida que contar.',
    )
  }
  // Must precede the counts of electrons: helium, with two, would otherwise be taken for a metal
  // that loses them.
  if (familia === 'noble') {
    return ion(
      0,
      `Ya tiene la capa de valencia completa (${v} electrones): ni gana ni pierde, y por eso es «noble». Es el modelo al que apuntan todos los demás con la regla del octeto.`,
      'no forma iones',
    )
  }
  // Its single electron would otherwise lead to the sentence that explains metals.
  if (z === 1) {
    return ion(
      1,
      'Con un solo electrón puede perderlo —y queda un protón desnudo, que es lo que llamamos H⁺ en los ácidos— o ganar uno y parecerse al helio. Por eso el hidrógeno se dibuja encima del grupo 1 pero NO es un metal alcalino: no encaja del todo en ninguna familia.',
      'H⁺ (y H⁻ en los hidruros)',
    )
  }
  if (familia === 'metaloide') {
    return open(
      'comparte electrones',
      'Es un metaloide, la frontera entre los metales y los no metales: ni suelta electrones como un metal ni tira de ellos como un no metal. Forma enlaces covalentes (el SiO₂ de la arena, por ejemplo).',
    )
  }
  if (bloque === 'd' || bloque === 'f') {
    return open(
      'varios (no se deduce de la posición)',
      'En los metales de transición y en los lantánidos y actínidos también participan los electrones d o f, que están casi a la misma energía: por eso el hierro forma Fe²⁺ y Fe³⁺ y el manganeso llega hasta +7. Cuál sale depende de con qué reaccione, no de la columna.',
    )
  }
  // Thallium has three valence electrons, so the general rules below would give it 3+ alone.
  if (simbolo === 'Tl') {
    return open(
      'Tl⁺ o Tl³⁺',
      'Casi siempre pierde solo el electrón p y conserva el par s: es el «efecto del par inerte». Con un oxidante fuerte pierde los tres.',
    )
  }
  if (familia === 'postransicion') {
    if (v <= 3)
      return ion(
        v,
        `Es un metal: suelta sus ${v} electrones de valencia y se queda con la capa completa de debajo.`,
      )
    if (v === 4) {
      return open(
        `${written(2)} o ${written(4)}`,
        'Los metales del grupo 14 (estaño, plomo) pierden los dos electrones p y se quedan con el par s, o pierden los cuatro. De ahí que haya sales de Sn(II) y de Sn(IV).',
      )
    }
    // Reached with more than four valence electrons. The charge is fixed, not taken from `v`: from
    // five, losing the three p electrons leaves the s pair.
    return ion(
      3,
      'Pierde los tres electrones p y conserva el par s, que en los elementos pesados cuesta mucho arrancar: es el «efecto del par inerte».',
    )
  }
  // With two valence electrons the charge is 2, and the sentence compares losing them with gaining
  // 8 − 2 = 6.
  if (v <= 3) {
    const [spare, lose] = v === 1 ? ['sobra 1 electrón', 'soltarlo'] : [`sobran ${v} electrones`, 'soltarlos']
    return ion(
      v,
      `Le ${spare} para tener la capa anterior completa, y ${lose} le cuesta menos que ganar ${8 - v}. Por eso es un metal.`,
    )
  }
  if (v === 4) {
    return open(
      'comparte electrones',
      'Le da igual perder cuatro que ganar cuatro: las dos cosas cuestan demasiado. Así que los comparte, y de esa manía de compartir cuatro enlaces salen todas las moléculas de la química orgánica.',
    )
  }
  const [lack, take] = v === 7 ? ['falta 1 electrón', 'robarlo'] : [`faltan ${8 - v} electrones`, 'robarlos']
  // Negative, since electrons are gained: with six valence electrons, 6 − 8 = −2.
  return ion(
    v - 8,
    `Le ${lack} para el octeto, y ${take} le sale más barato que soltar ${v}. Por eso es un no metal.`,
  )
}
