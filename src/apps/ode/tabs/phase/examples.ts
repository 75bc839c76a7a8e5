import type { OdeState } from '../../state.ts'

type Portrait = Pick<OdeState['phase'], 'f' | 'g' | 'box'> & { note: string }

export const PHASE_EXAMPLES: [label: string, Portrait][] = [
  [
    'Péndulo',
    {
      f: 'y',
      g: '-sin(x)',
      box: [-4, 4, -4, 4],
      note: 'x es el ángulo e y la velocidad. Las órbitas cerradas son oscilaciones; por fuera de las separatrices, el péndulo da vueltas.',
    },
  ],
  [
    'Péndulo amortiguado',
    {
      f: 'y',
      g: '-sin(x) - y/2',
      box: [-8, 8, -4, 4],
      note: 'El rozamiento convierte los centros en focos: casi todo movimiento acaba abajo, en reposo.',
    },
  ],
  [
    'Presa y depredador',
    {
      f: 'x(1 - y)',
      g: 'y(x - 1)',
      box: [-1, 4, -1, 4],
      note: 'Lotka-Volterra: las presas x y los depredadores y oscilan alrededor de (1, 1), y los depredadores van con retraso.',
    },
  ],
  [
    'Especies en competencia',
    {
      f: 'x(3 - x - 2y)',
      g: 'y(2 - x - y)',
      box: [-0.5, 3.5, -0.5, 2.5],
      note: 'La coexistencia es una silla: según el punto de partida, una especie u otra se extingue.',
    },
  ],
  [
    'Van der Pol',
    {
      f: 'y',
      g: '(1 - x^2) y - x',
      box: [-4, 4, -4, 4],
      note: 'El origen repele, y todas las demás trayectorias se acercan a un mismo ciclo límite.',
    },
  ],
  [
    'Duffing',
    {
      f: 'y',
      g: 'x - x^3 - y/4',
      box: [-2, 2, -2, 2],
      note: 'Una partícula con rozamiento entre dos pozos: la variedad estable de la silla decide en cuál acaba.',
    },
  ],
  [
    'Silla lineal',
    {
      f: 'x + y',
      g: '4x - 2y',
      box: [-4, 4, -4, 4],
      note: 'Autovalores 2 y −3: las trayectorias llegan por la dirección (1, −4) y se van por la (1, 1).',
    },
  ],
  [
    'Nodo lineal',
    {
      f: '-2x + y',
      g: 'x - 2y',
      box: [-4, 4, -4, 4],
      note: 'Autovalores −1 y −3: casi todas las trayectorias entran tangentes a la dirección lenta, (1, 1).',
    },
  ],
]
