"""How a linear system responds in time: an initial-value problem by Laplace, and a transfer function with its stability."""

import sympy as sp
from sympy import S

from tv_board import equal
from tv_core import UserError, parse, spoken, step, sym, to_latex as L
from tv_edo_lab import drawn, letters_warning
from tv_laplace_inverse import invert
from tv_laplace_steps import solve_by_laplace, switching_times

HIGHEST_DEGREE = 12
s, t = sym('s'), sym('t')


def laplace(request):
    """`expr`: a linear equation with constant coefficients and its conditions at 0."""
    found = solve_by_laplace(request['expr'])
    Y, H = found.transformed, 1 / found.characteristic
    # With a delay, Y has endless zeros, and poles that they cancel.
    name, shown = ('Y', Y) if Y.is_rational_function(s) else ('H', H)
    zeros, poles = (_roots(side) for side in sp.fraction(sp.cancel(shown)))
    moments = [float(at) for at in switching_times(found.solution, found.t) if at.is_number]
    data = {
        'name': found.name,
        't': found.t.name,
        'y': L(found.solution),
        'Y': L(Y),
        'H': L(H),
        'verify': found.is_confirmed,
        'yJs': _response(found.solution, found.t),
        'tmax': max(moments, default=0) + _time_to_watch(poles),
        'poles': poles,
        'zeros': zeros,
        'polesOf': f'{name}(s)',
    }
    return data, found.steps, letters_warning(found.solution, found.t) + _impulse_warning(found.solution)


def transfer(request):
    """`expr`: a quotient of polynomials in s."""
    typed = parse(request['expr'], {'s': s})
    if not isinstance(typed, sp.Expr) or typed.is_Matrix or typed.has(S.NaN, S.ComplexInfinity, sp.I, sp.oo):
        raise UserError('H(s) debe ser un cociente de polinomios reales, como 1/(s^2+2s+1).')
    if typed.free_symbols - {s}:
        raise UserError(f'H(s) solo puede depender de s: sobra {min(map(str, typed.free_symbols - {s}))}.')
    if typed == 0 or not typed.is_rational_function(s):
        raise UserError('H(s) debe ser un cociente de polinomios en s, distinto de 0.')
    if any(power.has(s) and abs(power.exp) > HIGHEST_DEGREE for power in typed.atoms(sp.Pow)):
        raise UserError(f'El grado máximo es {HIGHEST_DEGREE}.')
    above, below = (sp.Poly(side, s) for side in sp.fraction(sp.cancel(typed, extension=True)))
    if max(above.degree(), below.degree()) > HIGHEST_DEGREE:
        raise UserError(f'El grado máximo es {HIGHEST_DEGREE}.')
    H = above.as_expr() / below.as_expr()
    warnings = []
    cancelled = sp.cancel(sp.denom(sp.together(typed)) / below.as_expr(), extension=True)
    if cancelled.has(s):
        warnings.append(f'Se simplifica el factor común {spoken(cancelled)}: sus raíces no cuentan como polos.')

    poles = _roots(below.as_expr())
    told = [step('Polos', equal(L(sp.factor(below.as_expr())), '0'), 'Las raíces del denominador deciden la estabilidad.')]
    told = told if poles else []
    impulse = invert(H, s, t, told)
    told.append(step('Respuesta al impulso', equal('h(t)', L(impulse)), 'La transformada del impulso es 1.'))
    to_step = invert(H / s, s, t, [])
    step_latex = f'y_u(t) = {L(to_step)}'
    told.append(step('Respuesta al escalón', step_latex, 'Es la inversa de H(s)/s: la transformada del escalón es 1/s.'))
    stability, verdict = _stability(above, below)
    data = {
        'H': L(H),
        'stability': stability,
        'verdict': verdict,
        'impulse': L(impulse),
        'step': step_latex,
        'impulseJs': _response(impulse, t),
        'stepJs': _response(to_step, t),
        'tmax': _time_to_watch(poles),
        'poles': poles,
        'zeros': _roots(above.as_expr()),
        'num': [float(c) for c in above.all_coeffs()],
        'den': [float(c) for c in below.all_coeffs()],
    }
    return data, told, warnings + _impulse_warning(impulse)


def _stability(above, below):
    """Its kind, and the sentence that tells it. Decided on the coefficients, never on decimal poles."""
    if above.degree() > below.degree():
        return 'unstable', 'inestable: H(s) es impropia, y su ganancia crece sin límite con la frecuencia.'
    mirrored = sp.gcd(below, below.compose(sp.Poly(-s, s)))  # holds the poles on the axis, and any pair ±a
    distinct = sp.sqf_part(mirrored)
    # By Hermite and Biehler, an even or odd g has all its roots simple and on the axis just when g + g′ passes the test.
    if not (_passes_routh(sp.quo(below, mirrored)) and _passes_routh(distinct + distinct.diff(s))):
        return 'unstable', 'inestable: hay algún polo con parte real positiva.'
    if distinct.degree() < mirrored.degree():
        return 'unstable', 'inestable: hay un polo repetido en el eje imaginario.'
    if mirrored.degree() > 0:
        return 'marginal', 'marginalmente estable: hay polos simples en el eje imaginario, y ninguno a su derecha.'
    return 'stable', f'estable: {"todos los polos tienen parte real negativa" if below.degree() else "no tiene polos"}.'


def _passes_routh(polynomial):
    """Whether all its roots have a negative real part."""
    coefficients = polynomial.monic().all_coeffs()
    upper, lower = coefficients[::2], coefficients[1::2]
    while lower:
        if not lower[0].is_positive:
            return False
        padded = zip(upper[1:], [*lower[1:], 0])
        upper, lower = lower, [sp.radsimp(sp.cancel(a - upper[0] * b / lower[0])) for a, b in padded]
    return True


def _roots(polynomial):
    """[re, im] of each root, as often as it counts; none when they depend on letters."""
    polynomial = sp.factor_terms(polynomial).as_independent(s, as_Add=False)[1]
    if polynomial.free_symbols != {s}:
        return []
    return [
        [float(part) for part in root.as_real_imag()]
        for factor, times in sp.sqf_list(sp.Poly(polynomial, s))[1]
        for root in factor.nroots(n=20, maxsteps=500) * times
    ]


def _time_to_watch(poles):
    """Until the slowest mode has died away, or has shown how it grows or swings."""

    def time_of(decay, turn):
        return min(6 / abs(decay) if decay else 1e300, (60 if decay else 25) / abs(turn) if turn else 1e300)

    growing = [4 / decay for decay, _ in poles if decay > 0]
    return min(growing) if growing else max((time_of(*pole) for pole in poles if any(pole)), default=10)


def _response(expression, time):
    return drawn(expression.replace(sp.DiracDelta, lambda *_: S.Zero), {time: 'x'})


def _impulse_warning(expression):
    return ['La respuesta contiene un impulso, que no se dibuja.'] if expression.has(sp.DiracDelta) else []
