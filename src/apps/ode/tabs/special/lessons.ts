/** The topics that are computed here, without the algebra engine. Each gives its texts and its figure. */

import { findLandmarks } from '../../../../engines/numeric/analysis/landmarks.ts'
import {
  airyAi,
  airyBi,
  besselJ,
  besselJZero,
  besselY,
  finiteWellLevels,
  hermiteFunction,
} from '../../../../engines/numeric/special-functions.ts'
import { subscriptDigits } from '../../../../engines/tree/scripts.ts'
import { type Child, heading } from '../../../../kit/frames/controls.ts'
import { nxBox, nxKpis, nxTable } from '../../../../kit/frames/numeric/numeric-parts.ts'
import { tgLatex, tgNote } from '../../../../kit/frames/tool-parts.ts'
import { drawGuide } from '../../../../kit/plot/painters/notes.ts'
import { drawDot } from '../../../../kit/plot/painters/plane.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import {
  type FamilyId,
  innerProduct,
  OrthoFamilyTable,
  orthoPolyCoefficients,
  orthoPolyValue,
  polyLatex,
} from '../../analysis/orthogonal.ts'
import type { Box } from '../../analysis/tracers.ts'
import { colorOf, type Figure } from '../../parts/figure.ts'
import { longFormula, numberLatex, odeFormat } from '../../parts/output.ts'

export interface Lesson {
  summary: Child[]
  details: Child[]
  figure: Figure
}

type Graph = [name: string, graph: (x: number) => number, dash?: number[]]

/** Named graphs, each in the next colour. */
export const graphsFigure = (bounds: Box, graphs: Graph[]): Figure => ({
  bounds,
  legend: graphs.slice(0, 12).map(([name], ink) => [ink, name]),
  curves: () => graphs.map(([, graph, dash], ink) => ({ graph, dash, ink, jump: 0.6 })),
})

const tex = String.raw
const formulas = (ctx: AppContext, ...latex: string[]) => latex.map((line) => tgLatex(ctx, line, true))
const upTo = (n: number) => Array.from({ length: n + 1 }, (_, k) => k)
const table = (headers: string[], rows: (string | number)[][]) =>
  nxTable(headers, rows, { highlightLast: false, tall: false })

export function bessel(ctx: AppContext, n: number, kind: 'J' | 'Y' | 'JY'): Lesson {
  const graphs = upTo(n).flatMap((m) => {
    const both: Graph[] = [
      [`J${subscriptDigits(m)}(x)`, (x) => besselJ(m, x)],
      [`Y${subscriptDigits(m)}(x)`, (x) => besselY(m, x), kind === 'JY' ? [6, 4] : undefined],
    ]
    return both.filter(([name]) => kind.includes(name[0]!))
  })
  const ranks = [1, 2, 3, 4]
  return {
    // Each value costs in proportion to x.
    figure: graphsFigure(
      [0, 20, -1.2, 1.2],
      graphs.map(([name, f, dash]) => [name, (x) => (Math.abs(x) <= 300 ? f(x) : Number.NaN), dash]),
    ),
    summary: formulas(
      ctx,
      tex`\begin{aligned}&x^2y''+xy'+(x^2-n^2)y=0\\ &\Rightarrow\; y=C_1J_n(x)+C_2Y_n(x)\end{aligned}`,
    ),
    details: [
      ...formulas(
        ctx,
        tex`J_n(x)=\frac1\pi\int_0^\pi\cos(n\tau-x\sin\tau)\,d\tau`,
        tex`J_n(x)=\sum_{k=0}^\infty\frac{(-1)^k}{k!\,(n+k)!}\left(\frac x2\right)^{2k+n}`,
      ),
      tgNote(
        'Jₙ se evalúa con la integral de Bessel (trapecio, convergencia exponencial) e Yₙ con la representación integral de Schläfli: precisión ~10⁻¹³, sin la cancelación de la fórmula con ν perturbado.',
      ),
      heading('Ceros jₙ,ₖ (Newton desde McMahon)'),
      table(
        ['', ...ranks.map((k) => `k = ${k}`)],
        upTo(n).map((m) => [`J${m}`, ...ranks.map((k) => besselJZero(m, k))]),
      ),
      nxKpis([
        ['J₀(2.404825557695773)', odeFormat(besselJ(0, 2.404825557695773), 3)],
        ['Y₀(1)', odeFormat(besselY(0, 1), 12)],
      ]),
    ],
  }
}

export function airy(ctx: AppContext): Lesson {
  const zeros = findLandmarks(airyAi, -8.5, -0.5, { samples: 160 }).roots.reverse()
  const near = (f: (x: number) => number) => (x: number) => (x >= -300 ? f(x) : Number.NaN)
  return {
    figure: graphsFigure(
      [-15, 4, -0.6, 1.4],
      [
        ['Ai(x)', near(airyAi)],
        ['Bi(x)', near(airyBi)],
      ],
    ),
    summary: formulas(
      ctx,
      tex`\begin{aligned}&y''-xy=0\\ &\Rightarrow\; y=C_1\operatorname{Ai}(x)+C_2\operatorname{Bi}(x)\end{aligned}`,
    ),
    details: [
      tgNote(
        'Para x < 0 las soluciones oscilan (como una partícula en una zona permitida); para x > 0, Ai decae y Bi crece exponencialmente. Se calculan con el método de Taylor sobre la propia EDO y, para Ai con x > 2, con Ai(x) = (1/π)√(x/3)·K₁/₃(⅔x^{3/2}).',
      ),
      heading('Ceros de Ai'),
      table(
        ['k', 'aₖ'],
        zeros.map((zero, k) => [k + 1, zero]),
      ),
    ],
  }
}

/** x²y″ + a·x·y′ + b·y = 0 */
export function cauchyEuler(ctx: AppContext, a: number, b: number): Lesson {
  const centre = (1 - a) / 2
  const raw = (a - 1) ** 2 - 4 * b
  const D = Math.abs(raw) <= 1e-12 * Math.abs(4 * b) ? 0 : raw
  const half = Math.sqrt(Math.abs(D)) / 2
  // The smaller root by the product of both, which cancels nothing.
  const larger = centre + (centre < 0 ? -half : half)
  const [r1, r2] = [Math.max(larger, b / larger), Math.min(larger, b / larger)]
  const power = (r: number) => (r === 1 ? 'x' : r ? `x^{${numberLatex(r)}}` : '')
  const term = (factor: number, letters: string) => {
    const size = Math.abs(factor) === 1 && letters ? '' : numberLatex(Math.abs(factor))
    return factor ? `${factor < 0 ? '-' : '+'}${size}${letters}` : ''
  }
  const angle = term(half, tex`\ln x`).slice(1)
  const [name, solution, ...basis]: [string, string, ...((x: number) => number)[]] =
    D > 0
      ? ['raíces reales distintas', `C_1${power(r1)}+C_2${power(r2)}`, (x) => x ** r1, (x) => x ** r2]
      : D === 0
        ? [
            'raíz doble',
            tex`${power(centre)}(C_1+C_2\ln x)`,
            (x) => x ** centre,
            (x) => x ** centre * Math.log(x),
          ]
        : [
            'raíces complejas',
            tex`${power(centre)}[C_1\cos(${angle})+C_2\sin(${angle})]`,
            ...[Math.cos, Math.sin].map((wave) => (x: number) => x ** centre * wave(half * Math.log(x))),
          ]
  return {
    figure: graphsFigure(
      [0, 5, -3, 3],
      basis.map((f, k) => [`y${subscriptDigits(k + 1)}`, (x) => (x > 0 ? f(x) : Number.NaN)]),
    ),
    summary: [
      ...formulas(
        ctx,
        `x^2y''${term(a, "xy'")}${term(b, 'y')}=0`,
        tex`\begin{aligned}y=x^r:\ &r(r-1)${term(a, 'r')}${term(b, '')}\\ &=r^2${term(a - 1, 'r')}${term(b, '')}=0\end{aligned}`,
      ),
      tgNote(
        `Ecuación indicial con discriminante ${odeFormat(D, 5)}: ${name}. El cambio x = eᵗ la convierte en una EDO de coeficientes constantes (solo x > 0).`,
      ),
      ...formulas(ctx, `y=${solution}`),
    ],
    details: [],
  }
}

export function oscillator(ctx: AppContext, n: number): Lesson {
  const states = upTo(n).map(
    (k): Graph => [`ψ${subscriptDigits(k)} (E = ${k}+½)`, (x) => k + 0.5 + 0.6 * hermiteFunction(k, x)],
  )
  return {
    figure: {
      ...graphsFigure([-5, 5, -0.3, n + 1.6], [['V(x) = x²/2', (x) => (x * x) / 2, [4, 3]], ...states]),
      under(canvas, vp, colors) {
        for (const k of upTo(n)) drawGuide(canvas, vp, { y: k + 0.5 }, colorOf(colors, k + 1, 0.35))
      },
    },
    summary: formulas(
      ctx,
      tex`-\tfrac12\psi''+\tfrac12x^2\psi=E\psi`,
      tex`\psi_n=\frac{H_n(x)\,e^{-x^2/2}}{\sqrt{2^n n!\sqrt\pi}},\quad E_n=n+\tfrac12`,
    ),
    details: [
      tgNote(
        'Unidades ħ = m = ω = 1. Cada ψₙ se dibuja sobre su nivel de energía; tiene n nodos. Se evalúa con la recurrencia normalizada (no desborda para n grande).',
      ),
    ],
  }
}

export function well(ctx: AppContext, z0: number): Lesson {
  const levels = finiteWellLevels(z0)
  const arc = (z: number) => Math.sqrt(z0 * z0 - z * z)
  return {
    figure: {
      ...graphsFigure(
        [0, 1.1 * z0, -0.2 * z0, 1.3 * z0],
        [
          ['√(z₀² − z²)', arc],
          ['z·tan z (par)', (z) => z * Math.tan(z)],
          ['−z·cot z (impar)', (z) => -z / Math.tan(z)],
        ],
      ),
      over(canvas, vp, colors) {
        for (const { z } of levels) drawDot(canvas, vp, [z, arc(z)], colors.ink, 4.5)
      },
    },
    summary: [
      ...formulas(
        ctx,
        tex`\begin{aligned}z\tan z&=\sqrt{z_0^2-z^2}\ \text{(par)}\\ -z\cot z&=\sqrt{z_0^2-z^2}\ \text{(impar)}\\ z&=ka\end{aligned}`,
      ),
      nxKpis([
        ['Niveles ligados', levels.length],
        ['Esperados ⌈2z₀/π⌉', Math.ceil((2 * z0) / Math.PI)],
      ]),
    ],
    details: [
      tgNote(
        'Los niveles se buscan con la forma SIN polos z·sen z − √(z₀² − z²)·cos z = 0 (y su análoga impar), con un nivel en cada tramo [jπ/2, (j+1)π/2): así no aparecen los niveles falsos donde tan z cambia de signo por un polo.',
      ),
      table(
        ['n', 'paridad', 'z = ka', 'E/V₀'],
        levels.map(({ parity, z, E }, k) => [k + 1, parity, z, E]),
      ),
    ],
  }
}

export function polynomials(ctx: AppContext, id: FamilyId, n: number): Lesson {
  const { sym, name, interval, formulas: latex } = OrthoFamilyTable[id]
  const height = { hermite: 60, laguerre: 15, legendre: 1.6, chebyshevT: 1.6, chebyshevU: n + 1.5 }[id]
  const symbol = (k: number) => sym + subscriptDigits(k)
  const product = n && innerProduct(id, n, n - 1)
  const integral = `∫ ${symbol(n)}·${symbol(n - 1)}·w dx = ${odeFormat(product, 4)}.`
  return {
    figure: graphsFigure(
      [interval[0] - 0.1, interval[1] + 0.1, -height, height],
      upTo(n).map((k) => [`${symbol(k)}(x)`, (x) => orthoPolyValue(id, k, x)]),
    ),
    summary: [heading(`Polinomios de ${name}`), ...formulas(ctx, ...latex)],
    details: [
      heading('Coeficientes exactos'),
      ...upTo(n).map((k) => longFormula(ctx, `${sym}_{${k}}(x)=${polyLatex(orthoPolyCoefficients(id, k))}`)),
      n < 1
        ? tgNote('Con n ≥ 1 se comprueba la ortogonalidad.')
        : nxBox(
            product ? 'warn' : 'ok',
            `Ortogonalidad ${product ? 'sin comprobar' : 'comprobada'}: ${integral}`,
          ),
    ],
  }
}
