/*
 * Defines the saved state: the tab chosen and, for each tab, the text of its fields with their
 * defaults. The state types come from this schema, so a field added here reaches the tabs without
 * a second declaration. The integrals have a further step that moves a density once shared by all
 * kinds to the kind selected.
 */
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'

/**
 * The ends are text, since a limit may be a formula such as x^2.
 */
const from = (lo: string, hi: string) => saved.tuple(lo, hi)

/**
 * Where a limit uses another variable, that one stands earlier in `b`: z up to 1 - x - y comes
 * after x and y.
 */
export const schema = saved.record({
  tab: saved.place(saved.choice(['deriv', 'ext', 'lag', 'int', 'lim'])),
  deriv: {
    f: 'x^2 y + y^2',
    point: '1, 1',
    dir: '3, 4',
    spec: 'xxy',
    delta: '0.1, -0.05',
    z: 'x y',
    inner: 'x = s t; y = s + t',
    jf: 'r cos(θ); r sin(θ)',
    jv: '',
  },
  ext: {
    f: 'x^3 - 3x + y^2',
    box: '',
    region: saved.choice(['rect', 'disk', 'tri']),
    rect: '-1.5, 2, -1, 1',
    disk: '0, 0, 2',
    tri: '0, -1, 2, 0, 0, 2',
  },
  lag: { f: 'x y', cons: 'x^2 + y^2 = 8', box: '' },
  int: saved
    .record({
      kind: saved.choice(['cart2', 'polar', 'change', 'cart3', 'cyl', 'sph']),
      cfg: {
        cart2: {
          f: 'x y',
          density: '',
          order: saved.choice(['dydx', 'dxdy']),
          b: { x: from('0', '1'), y: from('x^2', 'x') },
        },
        polar: { f: 'e^(-x^2 - y^2)', density: '', b: { r: from('0', '2'), theta: from('0', '2pi') } },
        change: {
          f: 'x^2 + y^2',
          density: '',
          map: { x: 'u + v', y: 'u - v' },
          b: { u: from('0', '1'), v: from('0', '1') },
        },
        cart3: {
          f: 'x y z',
          density: '',
          b: { x: from('0', '1'), y: from('0', '1 - x'), z: from('0', '1 - x - y') },
        },
        cyl: { f: 'z', density: '', b: { theta: from('0', '2pi'), r: from('0', '1'), z: from('r^2', '1') } },
        sph: {
          f: 'x^2 + y^2 + z^2',
          density: '',
          b: { theta: from('0', '2pi'), phi: from('0', 'pi'), rho: from('0', '1') },
        },
      },
    })
    // Once, all kinds of integrals shared it.
    .after(({ rho, ...rest }) => (rho && rho !== '1' ? withDensity(rest, rho) : rest)),
  lim: { f: 'x y/(x^2 + y^2)', point: '' },
})

/**
 * With kind 'sph' and density 'z', only `cfg.sph.density` becomes 'z'; the other kinds keep their
 * fields.
 */
function withDensity({ kind = 'cart2', cfg, ...rest }: Record<string, unknown>, density: unknown) {
  // `Object` turns a missing `cfg` into an empty object, so the lookup by kind cannot throw.
  const fields = Object(cfg)
  return { ...rest, kind, cfg: { ...fields, [String(kind)]: { ...fields[String(kind)], density } } }
}

export type MultivarState = saved.StateOf<typeof schema>
export type Api = TgApi<MultivarState>
