"""The operation `fourier_coeffs`: the coefficients of a Fourier series as formulas in n, for the apps to show."""

import json

import sympy as sp
from sympy import I, S, pi

from tv_calc_lab_base import expr_of, only_var, value_of
from tv_core import UserError, result, sym, to_latex as L, value_at
from tv_corners import stretches
from tv_forms import effort
from tv_integral_moves import bracketed
from tv_patience import within
from tv_print import sum_of
from tv_quadrature import numeric_integral

n = sp.Symbol('n', integer=True, positive=True)
# How many harmonics are given as decimals where no formula comes.
_LISTED = 5


def op_fourier_coeffs(request):
    """`pieces` of f, the half period `L` and the `kind` full, sin or cos. The answer's text is JSON."""
    kind = request.get('kind') or 'full'
    if kind not in ('full', 'sin', 'cos'):
        raise UserError(f'Tipo de serie desconocido: {kind}')
    half = value_of(request, 'L', 'L')
    if not (half.is_positive and half.is_finite):
        raise UserError('L debe ser un número positivo.')
    x = sym('x')
    pieces = _read_pieces(request.get('pieces') or [], x, half, kind)
    scale = (1 if kind == 'full' else 2) / half
    weights = (0 if kind == 'sin' else scale, 0 if kind == 'cos' else scale)
    sizes = [numeric_integral(abs(f), x, a, b) for f, a, b in pieces]
    if None in sizes:
        raise UserError('La integral de |f| diverge, o f no es real en todo el intervalo: no hay serie de Fourier.')

    def by_numbers(index):
        waves = (sp.cos(index * pi * x / half), sp.sin(index * pi * x / half))
        return [weight and float(weight) * _integral(pieces, wave, x) for weight, wave in zip(weights, waves)]

    found = within(6, lambda: _closed_forms(pieces, x, half, weights))
    warnings = []
    if found is None or not _confirmed(*found, by_numbers, 1e-7 * float(scale) * sum(sizes)):
        found = None, {at: [_rounded(value) for value in by_numbers(at)] for at in range(_LISTED + 1)}
        warnings = ['No encontré una forma cerrada: los primeros coeficientes se dan con decimales.']
    info = _written(*found, n * pi * x / half)
    return result(0, text=json.dumps(info, ensure_ascii=False), latex=info['series'], numeric=False, warnings=warnings)


def _read_pieces(given, x, half, kind):
    """(f, a, b) in order. A piece of a full series may lie in any period: the waves repeat, so its integrals are the same."""
    pieces = []
    for piece in given:
        f, a, b = expr_of(piece, 'expr', 'un tramo'), *(value_of(piece, end, 'el extremo de un tramo') for end in 'ab')
        only_var(f, x, 'Cada tramo')
        if not (a.is_real and b.is_real and a < b):
            raise UserError('Cada tramo necesita a < b (números finitos).')
        if kind != 'full':
            a, b = max(a, S.Zero), min(b, half)
        if a < b:
            pieces += [(g, start, end) for start, end, g in within(1.5, lambda: stretches(f, x, a, b)) or [(a, b, f)]]
    pieces.sort(key=lambda piece: float(piece[1]))
    if not pieces:
        raise UserError('Escribe al menos un tramo dentro del intervalo.')
    if any(after[1] < before[2] for before, after in zip(pieces, pieces[1:])):
        raise UserError('Los tramos se solapan.')
    if pieces[-1][2] - pieces[0][1] > 2 * half:
        raise UserError('Los tramos abarcan más de un periodo.')
    return pieces


def _integral(pieces, wave, x):
    parts = [numeric_integral(f * wave, x, a, b) if f * wave != 0 else 0 for f, a, b in pieces]
    if None in parts:
        raise UserError('No pude calcular los coeficientes de esta función.')
    total = sum(parts)
    return total if abs(total) > 1e-10 * sum(map(abs, parts)) else 0


def _rounded(value):
    return sp.Float(f'{value:.6g}') if value else S.Zero


def _closed_forms(pieces, x, half, weights):
    """([aₙ, bₙ], {n: [aₙ, bₙ]} for 0 and where those fail), for sums of c·xᵏ·e^(λx) with complex λ; else None."""
    terms = []
    for f, a, b in pieces:
        for term in sp.Add.make_args(sp.expand(f.rewrite((sp.sin, sp.cos, sp.sinh, sp.cosh), sp.exp))):
            power = sp.S(term.as_powers_dict().get(x, 0))
            rest = term / x**power
            rate = sp.expand(rest.diff(x) / rest) if rest != 0 else S.Zero
            if rate.has(x) or not power.is_Integer or power < 0:
                return None
            terms.append((rest.subs(x, 0), int(power), rate, a, b))

    def pair(index):
        total = sp.expand(sum(_against_wave(*term, index * pi / half) for term in terms))
        return [_tidy(weight * part) for weight, part in zip(weights, (total.coeff(I, 0), total.coeff(I, 1)))]

    resonant = {abs(sp.im(rate)) * half / pi for _, _, rate, _, _ in terms if sp.re(rate) == 0}
    return pair(n), {int(at): pair(at) for at in sorted({S.Zero, *resonant}, key=float) if at.is_Integer}


def _against_wave(constant, power, rate, a, b, omega):
    """∫ₐᵇ constant·x^power·e^(rate·x)·e^(iωx) dx, with every i in a numerator."""
    growth, turn = rate.as_real_imag()
    constant = sp.expand_complex(constant)
    if growth == 0 and turn + omega == 0:
        return constant * (b ** (power + 1) - a ** (power + 1)) / (power + 1)
    inverse = -I / (turn + omega) if growth == 0 else (growth - I * (turn + omega)) / (growth**2 + (turn + omega) ** 2)

    def primitive(at):
        waves = sp.Mul(*(sp.cos(angle * at) + I * sp.sin(angle * at) for angle in (turn, omega)))
        parts = ((-1) ** j * sp.ff(power, j) * at ** (power - j) * inverse ** (j + 1) for j in range(power + 1))
        return sp.exp(growth * at) * waves * sum(parts)

    return constant * (primitive(b) - primitive(a))


def _tidy(value):
    """The shorter of the two, with e − e⁻¹ and 1 − (−1)ⁿ as they are written on a board."""
    constant, rest = sp.factor(value).as_independent(n, as_Add=False)
    number, powers_of_pi = constant.as_independent(pi, as_Add=False)
    number = sp.expand(number)
    turned = next((part for part in sp.Mul.make_args(rest) if part.is_Add and part.as_coeff_Add()[0] < 0), None)
    if turned is not None and number.could_extract_minus_sign():
        number, rest = -number, sp.Mul(-turned, rest / turned, evaluate=False)
    return min(number * powers_of_pi * rest, value, key=effort)


def _confirmed(general, special, by_numbers, tolerance):
    for at in sorted({0, 1, 2, 3, 4, *special}):
        exact = special.get(at) or [formula.subs(n, at) for formula in general]
        values = [value_at(value, {}) for value in exact]
        if None in values or any(abs(value - number) > tolerance for value, number in zip(values, by_numbers(at))):
            return False
    return True


def _written(general, special, angle):
    a0 = special.pop(0)[0]
    both = None if general is None else general[0] / 2 - I * general[1] / 2
    terms = [L(a0 / 2)] if a0 != 0 else []
    for at, pair in special.items():
        terms += _harmonic(pair, angle.subs(n, at))
    if general is None:
        terms.append(r'\cdots')
    elif inner := _harmonic(general, angle):
        start = min(set(range(1, len(special) + 2)) - set(special))
        left_out = ', '.join(str(at) for at in special if at > start)
        under = rf'\substack{{n={start}\\ n\ne {left_out}}}' if left_out else f'n={start}'
        ratio = sp.simplify(general[1] / general[0]) if len(inner) == 2 else S.Zero
        if ratio != 0 and ratio.is_polynomial(n):
            body = rf'{L(general[0])} \left({sum_of(_harmonic((S.One, ratio), angle))}\right)'
            both = general[0] / 2 * (1 - I * ratio)
        else:
            body = inner[0] if len(inner) == 1 else rf'\left({sum_of(inner)}\right)'
        sign = '-' * body.startswith('-')
        terms.append(rf'{sign}\sum_{{{under}}}^{{\infty}} {body.removeprefix(sign)}')
    unknown = r'\text{no encontré una forma cerrada}'
    an, bn, cn = (unknown,) * 3 if general is None else map(L, (*general, both))
    return {
        'a0': L(a0),
        'an': an,
        'bn': bn,
        'cn': cn,
        'anSpecial': _exceptions(general, special, 0),
        'bnSpecial': _exceptions(general, special, 1),
        'series': rf'f(x) \sim {sum_of(terms) if terms else "0"}',
        'w': L(angle),
    }


def _exceptions(general, special, which):
    return [[at, L(pair[which])] for at, pair in special.items() if pair[which] != (general[which] if general else 0)]


def _harmonic(pair, angle):
    fronts = [{1: '', -1: '-'}.get(size, bracketed(size) + r'\,') for size in pair]
    return [front + L(wave(angle)) for size, front, wave in zip(pair, fronts, (sp.cos, sp.sin)) if size != 0]
