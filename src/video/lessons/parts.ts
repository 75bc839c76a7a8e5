import type { VideoScene } from '../chapter.ts'
import { encabezado } from '../kit/cards.ts'
import { chaptersIn, type Scene } from '../scene.ts'

/** The label over the titles of each part; its key begins the name of its folder. */
export const PART_LABELS: Record<string, string> = {
  '01': 'Primeros pasos',
  '02': 'Tu calculadora',
  '03': 'Calcular',
  '04': 'Álgebra simbólica',
  '05': 'Gráficas',
  '06': 'Álgebra lineal y cálculo',
  '07': 'Geometría, campos y ecuaciones',
  '08': 'Datos y matemática aplicada',
  '09': 'Física',
  '10': 'Para seguir',
}

/** A lesson is a file whose name begins with its place in its part; what else lies in the folder serves it. */
const files = import.meta.glob<Scene>(['./*/[1-9]-*.ts', '!**/*.test.ts'], { eager: true, import: 'default' })

/** Every lesson, in the film's order. */
export const LESSONS = chaptersIn(files, encabezado)

export function lessonsOf(part: string): VideoScene[] {
  return [...LESSONS].filter(([file]) => file.startsWith(part)).map(([, lesson]) => lesson)
}
