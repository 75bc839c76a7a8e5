import { type AlgorithmBlock, type Arm, armsOf, createArm, expressionField } from '../program/blocks.ts'
import type { Move } from './moves.ts'

/** A change to the parts of a «si», a «según» or a «para». */
export interface PartAction {
  /** What undoing it is called. */
  label: string
  /** `k` is the branch or case meant. Gives the row to select, and which of its fields to open. */
  apply(block: AlgorithmBlock, k: number): [key: string, field?: number]
}

export const PART_ACTIONS = {
  'add-rama': { label: 'Añadir «si no, si»', apply: addArm },
  'add-caso': { label: 'Añadir un caso', apply: addArm },
  'quitar-rama': { label: 'Quitar una rama', apply: removeArm },
  'quitar-caso': { label: 'Quitar un caso', apply: removeArm },
  'subir-caso': { label: 'Subir un caso', apply: (block, k) => swap(armsOf(block), k, k - 1) },
  'bajar-caso': { label: 'Bajar un caso', apply: (block, k) => swap(armsOf(block), k, k + 1) },
  'add-sino': { label: 'Añadir «si no»', apply: (block) => [`sino:${set(block, { sino: [] })}`] },
  'quitar-sino': { label: 'Quitar «si no»', apply: (block) => [`b:${set(block, { sino: null })}`] },
  'add-otro': { label: 'Añadir «en otro caso»', apply: (block) => [`otro:${set(block, { otro: [] })}`] },
  'quitar-otro': { label: 'Quitar «en otro caso»', apply: (block) => [`b:${set(block, { otro: null })}`] },
  'add-paso': {
    label: 'Añadir el paso',
    apply: (block) => [`b:${set(block, { paso: expressionField('1') })}`, 3],
  },
  'quitar-paso': { label: 'Quitar el paso', apply: (block) => [`b:${set(block, { paso: null })}`] },
  atras: {
    label: 'Contar hacia atrás',
    apply: (block) => [`b:${set(block, { paso: expressionField('-1') })}`],
  },
} satisfies Record<string, PartAction>

/** All that a button, a key or a menu entry can ask for. */
export type ActionName =
  keyof typeof PART_ACTIONS | Move | 'add' | 'duplicar' | 'quitar' | 'plegar' | 'convertir'

const set = (block: AlgorithmBlock, parts: Partial<AlgorithmBlock>) => Object.assign(block, parts).id

function addArm(block: AlgorithmBlock): [string, number] {
  const arm = createArm()
  armsOf(block).push(arm)
  return [`a:${arm.id}`, 0]
}

function removeArm(block: AlgorithmBlock, k: number): [string] {
  armsOf(block).splice(k, 1)
  return [`b:${block.id}`]
}

function swap(arms: Arm[], from: number, to: number): [string] {
  arms.splice(to, 0, ...arms.splice(from, 1))
  return [`a:${arms[to]!.id}`]
}
