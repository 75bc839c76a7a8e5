/**
 * Holds, by atomic number, the subshell counts that depart from Madelung's rule, each with a
 * reason in Spanish. An entry names just the subshells that change, so the others keep the count
 * the rule gives, and a number without an entry reads as undefined. An emptied subshell is written
 * as 0, because leaving it out would keep the rule's count: 46 needs '5s': 0 beside '4d': 10. A
 * change moves electrons without adding any: for 24 the rule gives 4s² 3d⁴, and 1 + 5 is still
 * six. A key may also be a subshell that the rule leaves empty, such as 7p in 103.
 */
export interface ConfigurationException {
  /** The counts that take the place of Madelung's, by subshell. */
  cambios: Readonly<Record<string, number>>
  /** A sentence without its full stop. */
  motivo: string
}

/** By Z, the twenty elements whose ground state is not the one that Madelung's rule gives. */
export const CONFIGURATION_EXCEPTIONS: Readonly<Partial<Record<number, ConfigurationException>>> = {
  24: {
    cambios: { '4s': 1, '3d': 5 },
    motivo:
      'Un electrón del 4s pasa al 3d, que queda semilleno: seis electrones desapareados se repelen menos',
  },
  29: {
    cambios: { '4s': 1, '3d': 10 },
    motivo: 'Un electrón del 4s pasa al 3d, que así queda completo y más estable',
  },
  41: {
    cambios: { '5s': 1, '4d': 4 },
    motivo:
      'El 5s y el 4d tienen casi la misma energía, y sale más barato pasar un electrón al 4d que aparearlo en el 5s',
  },
  42: {
    cambios: { '5s': 1, '4d': 5 },
    motivo: 'Como en el cromo, un electrón del 5s pasa al 4d y lo deja semilleno',
  },
  44: {
    cambios: { '5s': 1, '4d': 7 },
    motivo: 'Al crecer la carga del núcleo el 4d baja de energía y se queda con un electrón del 5s',
  },
  45: {
    cambios: { '5s': 1, '4d': 8 },
    motivo: 'El 4d ya está por debajo del 5s y le quita uno de sus dos electrones',
  },
  46: {
    cambios: { '5s': 0, '4d': 10 },
    motivo: 'Los dos electrones del 5s pasan al 4d y lo completan: la quinta capa se queda vacía',
  },
  47: { cambios: { '5s': 1, '4d': 10 }, motivo: 'Como en el cobre, un electrón del 5s completa el 4d' },
  57: {
    cambios: { '4f': 0, '5d': 1 },
    motivo: 'Al empezar la serie el 4f aún está por encima del 5d, y el electrón nuevo entra en el 5d',
  },
  58: {
    cambios: { '4f': 1, '5d': 1 },
    motivo: 'El 4f y el 5d están casi empatados en energía, y cada uno se lleva un electrón',
  },
  64: {
    cambios: { '4f': 7, '5d': 1 },
    motivo: 'El 4f se queda semilleno, con siete electrones desapareados, y el octavo va al 5d',
  },
  78: {
    cambios: { '6s': 1, '5d': 9 },
    motivo: 'El 5d y el 6s están tan cerca que un electrón del 6s pasa al 5d',
  },
  79: {
    cambios: { '6s': 1, '5d': 10 },
    motivo: 'Como en el cobre y la plata, un electrón del 6s completa el 5d',
  },
  89: {
    cambios: { '5f': 0, '6d': 1 },
    motivo: 'Como en el lantano, el subnivel f aún está demasiado alto y el electrón nuevo entra en el 6d',
  },
  90: {
    cambios: { '5f': 0, '6d': 2 },
    motivo: 'El 5f sigue por encima del 6d, que se lleva los dos electrones',
  },
  91: {
    cambios: { '5f': 2, '6d': 1 },
    motivo: 'El 5f empieza a llenarse, pero el 6d está tan cerca que conserva un electrón',
  },
  92: {
    cambios: { '5f': 3, '6d': 1 },
    motivo: 'El 5f y el 6d tienen casi la misma energía, y un electrón sufre menos repulsión en el 6d',
  },
  93: {
    cambios: { '5f': 4, '6d': 1 },
    motivo: 'Como en el uranio, un electrón se queda en el 6d, más amplio que el 5f',
  },
  96: {
    cambios: { '5f': 7, '6d': 1 },
    motivo: 'Como en el gadolinio, el 5f se queda semilleno y el octavo electrón va al 6d',
  },
  103: {
    cambios: { '6d': 0, '7p': 1 },
    motivo: 'Con un núcleo tan cargado, los efectos relativistas ponen el 7p por debajo del 6d',
  },
}
