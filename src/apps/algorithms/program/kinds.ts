/*
 * Holds the wording, colour, icon and loop flag shown for each block kind. The table is keyed by
 * `BlockKind`, so a kind added in `blocks.ts` fails type checking until it has an entry here.
 * Entries are built once, when the module loads, by two helpers: `kind` for plain blocks and
 * `loop`, which builds on it, for those that repeat.
 */
import {
  Box,
  Equal,
  Eye,
  FastForward,
  GitBranch,
  Hand,
  type IconNode,
  Layers,
  ListChecks,
  ListOrdered,
  LogOut,
  MessageSquare,
  RefreshCw,
  Repeat,
  RotateCw,
} from 'lucide'
import type { BlockKind } from './blocks.ts'

export interface BlockKindInfo {
  /**
   * Not unique: `veces` and `repetir` are both «repetir», so it cannot serve as a key.
   */
  nombre: string
  /** The theme's property that it is painted with. */
  color: string
  /**
   * Lucide's drawing as plain data, not an element: whatever shows it has to build the SVG first.
   */
  icono: IconNode
  /** Stands after its fields. */
  frase: string
  ayuda: string
  /** Whether «romper» leaves it and «continuar» goes on with it. */
  ciclo: boolean
}

const kind = (
  nombre: string,
  color: string,
  icono: IconNode,
  frase: string,
  ayuda: string,
): BlockKindInfo => ({ nombre, color, icono, frase, ayuda, ciclo: false })
/**
 * The spread comes first so that `ciclo: true` replaces the false set by `kind`; in the other
 * order the flag would be lost.
 */
const loop = (nombre: string, icono: IconNode, frase: string, ayuda: string): BlockKindInfo => ({
  ...kind(nombre, '--plot-4', icono, frase, ayuda),
  ciclo: true,
})

/**
 * The freeze is shallow: entries cannot be added or replaced at run time, but the fields inside an
 * entry are not frozen. `romper` and `continuar` use `kind` because they act on a loop without
 * being one.
 */
export const BLOCK_KINDS: Readonly<Record<BlockKind, BlockKindInfo>> = Object.freeze({
  linea: kind(
    'renglón',
    '--plot-1',
    Equal,
    'calcula o guarda un valor',
    'Una fórmula de la hoja: guardar con «:=» (S := S + 1/k²), un cálculo, o un texto entre comillas (nombre := "Ana").',
  ),
  si: kind(
    'si',
    '--plot-5',
    GitBranch,
    'se cumple, haz esto:',
    'Elige un camino: si esto se cumple… si no, si… si no.',
  ),
  segun: kind(
    'según',
    '--plot-5',
    ListChecks,
    'lo que valga, elige un caso:',
    'Elige por lo que VALGA algo (como match/switch): cada caso admite valores (1, 2), rangos (1..5), condiciones (≥ 90) o textos.',
  ),
  para: loop(
    'para',
    RotateCw,
    'repite contando',
    'Repite contando: para k desde 1 hasta 10 (paso opcional; −1 cuenta hacia atrás).',
  ),
  paracada: loop(
    'para cada',
    ListOrdered,
    'toma uno a uno',
    'Toma uno a uno los elementos de un vector, un rango (1..10), una lista (2, 3, 5) o las letras de un texto.',
  ),
  veces: loop('repetir', Layers, 'veces', 'Repite exactamente n veces.'),
  mientras: loop(
    'mientras',
    RefreshCw,
    'se cumpla, repite:',
    'Repite MIENTRAS la condición sea verdadera (la mira antes de cada vuelta).',
  ),
  repetir: loop(
    'repetir',
    Repeat,
    'estos pasos…',
    'Repite y mira al final: repetir… hasta que (al menos una vuelta).',
  ),
  mostrar: kind(
    'mostrar',
    '--plot-3',
    Eye,
    'en la salida',
    'Enseña algo debajo del programa sin terminar: una variable, una cuenta o un texto con llaves ("x = {x}").',
  ),
  devolver: kind(
    'devolver',
    '--bad',
    LogOut,
    'y terminar',
    'Termina el programa con este valor (un número, una fórmula o un texto).',
  ),
  romper: kind('romper', '--muted', Hand, 'sale del ciclo', 'Sale del ciclo en el que está.'),
  continuar: kind(
    'continuar',
    '--muted',
    FastForward,
    'salta a la vuelta siguiente',
    'Salta a la siguiente vuelta del ciclo.',
  ),
  funcion: kind(
    'función',
    '--plot-6',
    Box,
    'auxiliar: úsala dentro de este programa',
    'Una función AUXILIAR, solo para este programa: función g(x, n = 2) … devolver.',
  ),
  nota: kind('nota', '--muted', MessageSquare, '', 'Un comentario: no se ejecuta.'),
})

/** A name that tells the two kinds of «repetir» apart. */
export const kindLabel = (kind: BlockKind): string =>
  kind === 'veces' ? 'repetir n veces' : kind === 'repetir' ? 'repetir… hasta que' : BLOCK_KINDS[kind].nombre
