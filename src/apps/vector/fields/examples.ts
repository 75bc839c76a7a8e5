import { movedTo, type VectorFieldModel } from './model.ts'
import type { SystemId, Triple } from './systems.ts'

export interface VectorExample {
  name: string
  cat: string
  desc: string
  system: SystemId
  /** A scalar, or the components of a vector. */
  field: string | string[]
  consts: string
  /** The slice that shows it: on the other, a dipole or a pipe has nothing to draw. */
  plane: 'xy' | 'xz'
}

/** The model with an example in it. The user's own system stays, and the field of the other kind where it can. */
export function modelOfExample(
  { system, field, consts }: VectorExample,
  model: VectorFieldModel,
): VectorFieldModel {
  const loaded = { ...model, ...movedTo(system, model), consts, a: '1', point: '' }
  if (typeof field === 'string') return { ...loaded, kind: 'scalar', f: field }
  return { ...loaded, kind: 'vector', F: [...field, '0', '0'].slice(0, 3) as Triple }
}

type Row = [
  name: string,
  system: SystemId,
  field: VectorExample['field'],
  desc: string,
  consts?: string,
  plane?: 'xz',
]

/** At most nine to a category: the menu numbers them. */
const BY_CATEGORY: Record<string, Row[]> = {
  Básicos: [
    [
      'Campo radial',
      'cartesian',
      ['x', 'y', 'z'],
      'Divergencia 3: por Gauss, su flujo es el triple del volumen.',
    ],
    ['Rotación rígida', 'cartesian', ['-y', 'x'], 'Rotacional constante: el ejemplo de Green y de Stokes.'],
    [
      'Campo conservativo',
      'cartesian',
      ['2*x*y+z^2', 'x^2', '2*x*z'],
      'Deriva de un potencial: el trabajo no depende del camino.',
    ],
    ['Silla de montar', 'cartesian', 'x^2-y^2', 'Una función armónica: no tiene máximos ni mínimos.'],
    ['Campana de Gauss', 'cartesian', 'exp(-x^2-y^2)', 'El gradiente apunta siempre hacia la cima.'],
    ['Espiral', 'polar', ['-r', '2*r'], 'Un sumidero que gira: tiene divergencia y rotacional.'],
  ],
  Electromagnetismo: [
    [
      'Carga puntual',
      'spherical',
      ['k*q/r^2'],
      'Ley de Gauss: flujo 4πkq, aunque la divergencia sea 0 fuera de la carga.',
      'k=1, q=1',
    ],
    ['Potencial de un dipolo', 'spherical', 'p*cos(theta)/r^2', 'Armónico fuera del origen.', 'p=1', 'xz'],
    [
      'Campo de un dipolo',
      'spherical',
      ['2*p*cos(theta)/r^3', 'p*sin(theta)/r^3'],
      'Tiene potencial escalar y potencial vector.',
      'p=1',
      'xz',
    ],
    [
      'Hilo con corriente',
      'cylindrical',
      ['0', 'mu0*I/(2*pi*rho)'],
      'Ley de Ampère: la circulación en torno al hilo es μ₀I.',
      'mu0=1, I=1',
    ],
    [
      'Hilo cargado',
      'cylindrical',
      ['lambda/(2*pi*epsilon0*rho)'],
      'Decrece como 1/ρ, y su potencial es un logaritmo.',
      'lambda=1, epsilon0=1',
    ],
    ['Potencial de Yukawa', 'spherical', 'exp(-m*r)/r', 'Una carga apantallada: cumple ∇²f = m²f.', 'm=1'],
  ],
  Fluidos: [
    [
      'Vórtice',
      'cylindrical',
      ['0', '1/rho'],
      'Irrotacional y, sin embargo, con circulación 2π: no es conservativo.',
    ],
    ['Fuente plana', 'polar', ['Q/(2*pi*r)'], 'Todo el caudal Q nace en el origen.', 'Q=1'],
    [
      'Flujo en torno a un cilindro',
      'polar',
      ['U*(1-R^2/r^2)*cos(theta)', '-U*(1+R^2/r^2)*sin(theta)'],
      'Corriente ideal que rodea un cilindro de radio R.',
      'U=1, R=1',
    ],
    [
      'Flujo de Poiseuille',
      'cylindrical',
      ['0', '0', 'U*(1-rho^2/R^2)'],
      'El perfil parabólico de una tubería.',
      'U=1, R=3',
      'xz',
    ],
    [
      'Punto de remanso',
      'cartesian',
      ['x', '-y'],
      'Dos corrientes que chocan: irrotacional e incompresible.',
    ],
    [
      'Celdas de convección',
      'cartesian',
      ['sin(x)*cos(y)', '-cos(x)*sin(y)'],
      'Remolinos que giran en sentidos alternos.',
    ],
  ],
  'Gravitación y calor': [
    [
      'Potencial gravitatorio',
      'spherical',
      '-G*M/r',
      'Armónico fuera de la masa; la fuerza es menos su gradiente.',
      'G=1, M=1',
    ],
    [
      'Interior de un planeta',
      'spherical',
      ['-G*M*r/R^3'],
      'Con densidad uniforme, la gravedad crece con el radio.',
      'G=1, M=1, R=4',
    ],
    [
      'Temperatura de una placa',
      'cartesian',
      'exp(-y)*sin(x)',
      'En equilibrio cumple la ecuación de Laplace.',
    ],
  ],
  'Otros sistemas': [
    ['Cinta cargada', 'elliptic', 'mu', 'Armónico: sus equipotenciales son elipses con los mismos focos.'],
    [
      'Flujo por una rendija',
      'elliptic',
      'nu',
      'El gradiente recorre las elipses; las curvas de nivel son hipérbolas.',
    ],
    ['Toros anidados', 'toroidal', 'tanh(tau)', 'Sus superficies de nivel son toros.', '', 'xz'],
  ],
}

export const EXAMPLES: VectorExample[] = Object.entries(BY_CATEGORY).flatMap(([cat, rows]) =>
  rows.map(([name, system, field, desc, consts = '', plane]) => ({
    name,
    cat,
    desc,
    system,
    field,
    consts,
    plane: plane ?? 'xy',
  })),
)
