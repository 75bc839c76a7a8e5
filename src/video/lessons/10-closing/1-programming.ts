import { layer } from '../../kit/canvas.ts'
import type { Scene } from '../../scene.ts'
import { drawAlgorithmsStage } from './algorithm-stage.ts'
import { drawProgrammingStage } from './python-stage.ts'

export default {
  ch: 'Programación y algoritmos',
  icono: 'code',
  app: ['program', 'algorithms'],
  beats: [
    {
      t: 'En Programación escribes Python, con SymPy y autocompletado, y lo ejecutas con Ctrl + Enter.',
      v: 'En Programación escribes Python, con álgebra simbólica y autocompletado, y lo ejecutas con control y énter.',
      atLeast: 12,
    },
    {
      t: 'tavelo.plot envía curvas y puntos a Gráficas 2D, que se abre sola al terminar el programa.',
      v: 'El módulo de Tavelo envía curvas y puntos a la aplicación de gráficas, que se abre sola al terminar el programa.',
      atLeast: 9,
    },
    { t: 'En Algoritmos armas el programa con bloques, en español, y ves su diagrama de flujo.', atLeast: 9 },
    {
      t: 'Al ejecutarlo, Tablas guarda una fila por cada vuelta del ciclo: 1 + 2 + … + 100 = 5050.',
      v: 'Al ejecutarlo, Tablas guarda una fila por cada vuelta del ciclo: la suma de uno a cien es cinco mil cincuenta.',
      atLeast: 11,
    },
    {
      t: 'La pestaña Python lo traduce línea por línea. Para empezar, tienes el Asistente y los Ejemplos.',
      atLeast: 9,
    },
  ],

  draw(ctx, t) {
    layer(ctx, t.window(0, 2), () => drawProgrammingStage(ctx, t))
    layer(ctx, t.window(2), () => drawAlgorithmsStage(ctx, t))
  },
} satisfies Scene
