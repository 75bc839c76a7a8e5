import type { ReturnTypeId } from '../program/blocks.ts'
import { readParameters, type TestValues } from '../program/program.ts'

export const GALLERY_AREAS = [
  'Primeros pasos',
  'Decisiones',
  'Ciclos',
  'Anidados',
  'Funciones con superpoderes',
  'Números',
  'Textos y listas',
  'Ciencia y métodos numéricos',
  'Física con unidades',
  'Conjuntos',
] as const

export const GALLERY_LEVELS = {
  1: { marca: '●○○', nombre: 'básico' },
  2: { marca: '●●○', nombre: 'medio' },
  3: { marca: '●●●', nombre: 'avanzado' },
}

export interface GalleryExample {
  id: string
  titulo: string
  area: (typeof GALLERY_AREAS)[number]
  nivel: keyof typeof GALLERY_LEVELS
  /** What it does; also the program's description. */
  d: string
  aprende: string
  nombre: string
  params: string[]
  tipo: ReturnTypeId
  prueba: TestValues
  /** What it gives with its test values, as a run writes it. */
  espera: number | string
  codigo: string
}

/** An example as it is written down: `firma` is "name(parameters)", and the code starts on a line of its own. */
type Written = Pick<GalleryExample, 'id' | 'titulo' | 'nivel' | 'd' | 'aprende' | 'espera' | 'codigo'> &
  Partial<Pick<GalleryExample, 'tipo' | 'prueba'>> & { firma: string }

export function inArea(area: GalleryExample['area'], examples: Written[]): GalleryExample[] {
  return examples.map(({ firma, aprende, codigo, tipo = '', prueba = {}, ...rest }) => {
    const [, nombre = '', params] = /^([^(]+)(?:\((.*)\))?$/.exec(firma)!
    return {
      ...rest,
      area,
      nombre,
      params: readParameters(params),
      tipo,
      prueba,
      aprende: `Qué aprendes: ${aprende}`,
      codigo: codigo.trim(),
    }
  })
}
