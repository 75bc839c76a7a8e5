import { wholeNumeral } from '../../../engines/tree/number-marks.ts'

/** A formula of a block: `txt` is what runs, `tex` what is shown. While the two are equal it has not been typeset. */
export interface ExpressionField {
  txt: string
  tex: string
}

/** What a formula stands for, which decides how it is read and typeset. */
export type FieldRole = 'linea' | 'cond' | 'valor' | 'en' | 'caso'

/** A branch of a «si» or a case of a «según». The trace and the flowchart point at it by its id. */
export interface Arm extends ExpressionField {
  t?: undefined
  id: string
  cuerpo: AlgorithmBlock[]
}

interface Body {
  cuerpo: AlgorithmBlock[]
}

interface BlockContents {
  linea: ExpressionField
  si: { ramas: Arm[]; sino: AlgorithmBlock[] | null }
  segun: ExpressionField & { casos: Arm[]; otro: AlgorithmBlock[] | null }
  para: Body & { var: string; desde: ExpressionField; hasta: ExpressionField; paso: ExpressionField | null }
  paracada: Body & { var: string; en: ExpressionField }
  veces: Body & ExpressionField
  mientras: Body & ExpressionField
  repetir: Body & ExpressionField
  mostrar: ExpressionField
  devolver: ExpressionField
  romper: object
  continuar: object
  funcion: Body & { nombre: string; params: string[]; doc: string; tipo: ReturnTypeId }
  nota: { texto: string }
}

export type BlockKind = keyof BlockContents

/** A block of one of the given kinds: `AlgorithmBlock<'si'>`. */
export type AlgorithmBlock<Kind extends BlockKind = BlockKind> = {
  [K in Kind]: { t: K; id: string } & BlockContents[K]
}[Kind]

export type ReturnTypeId = '' | 'numero' | 'entero' | 'complejo' | 'texto' | 'logico' | 'vector' | 'matriz'

export const expressionField = (txt = ''): ExpressionField => ({ txt, tex: txt })

/** For what is counted: 1.000 is a thousand. */
export const countField = (txt: string): ExpressionField => expressionField(wholeNumeral(txt))

/** Ids start with a letter and hold only letters and digits, so that they can be joined into keys. */
export const newId = (): string => `b${Math.random().toString(36).slice(2, 8)}${(idsGiven++).toString(36)}`
let idsGiven = 0

export const createArm = (txt = '', cuerpo: AlgorithmBlock[] = []): Arm => ({
  id: newId(),
  ...expressionField(txt),
  cuerpo,
})

export function createBlock<Kind extends BlockKind>(kind: Kind): AlgorithmBlock<Kind> {
  if (!Object.hasOwn(DEFAULTS, kind)) throw new Error(`No hay bloques de tipo «${kind}».`)
  return { t: kind, id: newId(), ...DEFAULTS[kind]() } as AlgorithmBlock<Kind>
}

/** One of the bodies of a block; `k` and `arm` are those of a branch or a case. */
export type BlockPart = { list: AlgorithmBlock[] } & (
  | { part: 'rama' | 'caso'; k: number; arm: Arm }
  | { part: 'sino' | 'otro' | 'cuerpo'; k?: undefined; arm?: undefined }
)

/** The bodies of a block, in the order in which they are written. */
export function blockParts(block: AlgorithmBlock): BlockPart[] {
  const arms = (part: 'rama' | 'caso', all: Arm[]) =>
    all.map((arm, k) => ({ part, k, arm, list: arm.cuerpo }))
  const rest = (part: 'sino' | 'otro', list: AlgorithmBlock[] | null) => (list ? [{ part, list }] : [])
  if (block.t === 'si') return [...arms('rama', block.ramas), ...rest('sino', block.sino)]
  if (block.t === 'segun') return [...arms('caso', block.casos), ...rest('otro', block.otro)]
  return 'cuerpo' in block ? [{ part: 'cuerpo', list: block.cuerpo }] : []
}

export const childLists = (block: AlgorithmBlock): AlgorithmBlock[][] =>
  blockParts(block).map(({ list }) => list)

export const armsOf = (block: AlgorithmBlock): Arm[] =>
  block.t === 'si' ? block.ramas : block.t === 'segun' ? block.casos : []

/** An arm is told from a block by having no `t`; its index is −1. */
export type BlockVisitor = (
  node: AlgorithmBlock | Arm,
  parent: AlgorithmBlock | Arm | null,
  list: AlgorithmBlock[] | Arm[],
  index: number,
) => void

/** Visits blocks, branches and cases in the order in which they are written. */
export function walkBlocks(
  list: AlgorithmBlock[],
  visit: BlockVisitor,
  parent: AlgorithmBlock | Arm | null = null,
): void {
  list.forEach((block, index) => {
    visit(block, parent, list, index)
    for (const { arm, list } of blockParts(block)) {
      if (arm) visit(arm, block, armsOf(block), -1)
      walkBlocks(list, visit, arm ?? block)
    }
  })
}

/** All blocks at any depth, without the arms. */
export function allBlocks(list: AlgorithmBlock[]): AlgorithmBlock[] {
  const blocks: AlgorithmBlock[] = []
  walkBlocks(list, (node) => node.t && blocks.push(node))
  return blocks
}

/** `parent` is the block that holds it, never an arm. */
export interface Place<Node> {
  node: Node
  parent: AlgorithmBlock | null
  list: Node[]
  index: number
}

/** The block, branch or case with that id. */
export function findBlock(program: Body, id: string): Place<AlgorithmBlock> | Place<Arm> | null {
  const search = (list: AlgorithmBlock[], parent: AlgorithmBlock | null): ReturnType<typeof findBlock> => {
    for (const [index, node] of list.entries()) {
      if (node.id === id) return { node, parent, list, index }
      for (const { arm, k, list } of blockParts(node)) {
        const found =
          arm?.id === id ? { node: arm, parent: node, list: armsOf(node), index: k! } : search(list, node)
        if (found) return found
      }
    }
    return null
  }
  return search(program.cuerpo, null)
}

/** As `findBlock`, where the id of an arm will not do. */
export function placeOfBlock(program: Body, id: string): Place<AlgorithmBlock> | null {
  const found = findBlock(program, id)
  return found?.node.t ? (found as Place<AlgorithmBlock>) : null
}

/** A copy that shares neither an object nor an id with the original. */
export function copyBlocks(list: AlgorithmBlock[]): AlgorithmBlock[] {
  const copy = structuredClone(list)
  walkBlocks(copy, (node) => {
    node.id = newId()
  })
  return copy
}

const DEFAULTS: { [Kind in BlockKind]: () => BlockContents[Kind] } = {
  linea: expressionField,
  si: () => ({ ramas: [createArm()], sino: null }),
  segun: () => ({ ...expressionField(), casos: [createArm()], otro: null }),
  para: () => ({
    var: 'k',
    desde: expressionField('1'),
    hasta: expressionField('10'),
    paso: null,
    cuerpo: [],
  }),
  paracada: () => ({ var: 'x', en: expressionField(), cuerpo: [] }),
  veces: () => ({ ...expressionField('3'), cuerpo: [] }),
  mientras: () => ({ ...expressionField(), cuerpo: [] }),
  repetir: () => ({ ...expressionField(), cuerpo: [] }),
  mostrar: expressionField,
  devolver: expressionField,
  romper: () => ({}),
  continuar: () => ({}),
  funcion: () => ({ nombre: 'g', params: ['x'], doc: '', tipo: '', cuerpo: [] }),
  nota: () => ({ texto: '' }),
}
