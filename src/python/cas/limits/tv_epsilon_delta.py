"""The ε-δ definition of a limit: a δ for a given ε."""

import math

from sympy import Add, Dummy, Min, Poly, Rational, S, cancel, expand, factor, nan

from tv_board import equal
from tv_core import UserError, parse, result, spoken, step, value_at
from tv_core import to_latex as L
from tv_limit_evidence import narrowed
from tv_limit_values import Way
from tv_limits import limit_of, read_function


def epsilon_delta(request):
    """A δ for `eps` at `point`."""
    text, f, x = read_function(request)
    f = cancel(f) if f.is_rational_function(x) else f
    a, epsilon = parse(request.get('point') or '0'), parse(request.get('eps') or '1/10')
    if not a.is_number or not a.is_real or not epsilon.is_number or not epsilon.is_real or epsilon <= 0:
        raise UserError('Escribe un punto a y un ε mayor que 0.')
    way = Way(x, a)
    if narrowed(f, way)[0] != way:
        raise UserError(f'La función debe estar definida a los dos lados de {x} = {spoken(a)}.')
    value = limit_of(f, way)
    if value is None:
        raise UserError('No sé calcular este límite.')
    if value is nan or value.is_infinite:
        raise UserError(f'La función no tiene límite finito en {x} = {spoken(a)}: no hay ningún δ.')
    target = f'({L(value)})' if value.could_extract_minus_sign() else L(value)
    goal = rf'0 < |{L(x - a)}| < \delta \;\Rightarrow\; |f({L(x)})-{target}| < {L(epsilon)}'
    told = [
        step(
            'Límite',
            equal(way.lim_of(f), L(value)),
            f'Es el L que hay que encerrar entre L − ε y L + ε, con ε = {spoken(epsilon)}.',
        ),
        step('Qué se busca', goal),
    ]
    if not f.has(x):
        told.append(
            step('Cualquier δ sirve', equal(r'\delta', '1'), 'La función es constante: la diferencia es siempre 0.')
        )
        return result(S.One, latex=r'\delta = 1', steps=told, inputLatex=way.lim_of(f))
    delta = _by_factoring(f, x, a, value, epsilon, told)
    if delta is None:
        delta = _by_trial(f, x, a, value, epsilon, told)
    if delta is None:
        raise UserError('No se encontró un δ para ese ε.')
    return result(delta, latex=rf'\delta = {L(delta)}', steps=told, inputLatex=way.lim_of(f))


def _by_factoring(f, x, a, value, epsilon, told):
    """For a polynomial: |f − L| = |x − a|·|q(x)|, with q bounded near a."""
    if not f.is_polynomial(x) or not f.has(x):
        return None
    u = Dummy('u')
    difference = Poly(expand(f.subs(x, a + u) - value), u)
    bound = Add(*(abs(coefficient) for coefficient in difference.all_coeffs()[:-1]))
    gap, other = L(x - a), factor(cancel((f - value) / (x - a)))
    if difference.degree() == 1:
        delta = epsilon / bound
        told.append(step('Acotar la diferencia', equal(rf'|f({L(x)})-L|', rf'{L(bound) if bound != 1 else ""}|{gap}|')))
        share = r'\varepsilon' if bound == 1 else rf'\frac{{\varepsilon}}{{{L(bound)}}}'
        told.append(
            step(
                'Despejar δ',
                equal(r'\delta', share, L(delta)),
                f'Si |{spoken(x - a)}| < δ, la diferencia es menor que {"" if bound == 1 else spoken(bound) + "·"}δ = ε.',
            )
        )
        return delta
    delta = Min(1, epsilon / bound)
    told.append(step('Factorizar la diferencia', equal(rf'|f({L(x)})-L|', rf'|{gap}|\cdot|{L(other)}|')))
    told.append(
        step(
            'Acotar el otro factor',
            rf'|{gap}| < 1 \;\Rightarrow\; |{L(other)}| < {L(bound)}',
            'Se exige primero que δ ≤ 1, para que ese factor no crezca.',
        )
    )
    told.append(
        step(
            'Elegir δ',
            equal(r'\delta', rf'\min\left(1,\ \frac{{\varepsilon}}{{{L(bound)}}}\right)', L(delta)),
            f'Así |f(x) − L| < {spoken(bound)}·δ ≤ ε.',
        )
    )
    return delta


def _by_trial(f, x, a, value, epsilon, told):
    """The width within which sampled values stay close enough, rounded down."""
    centre, target, allowed = float(a), float(value), float(epsilon)

    def holds(delta):
        for part in range(1, 41):
            for point in (centre - delta * part / 40, centre + delta * part / 40):
                found = value_at(f, {x: point})
                if found is None or isinstance(found, complex) or abs(found - target) >= allowed:
                    return False
        return True

    delta = 1.0
    while not holds(delta):
        delta /= 2
        if delta < 1e-12:
            return None
    low, high = delta, 2 * delta
    for _ in range(20 if delta < 1 else 0):
        middle = (low + high) / 2
        low, high = (middle, high) if holds(middle) else (low, middle)
    digits = 1 - math.floor(math.log10(low))
    found = Rational(math.floor(low * 10**digits + 1e-9), 10**digits) if low < 1 else S.One
    told.append(
        step(
            'Buscar δ con valores',
            equal(r'\delta', L(found)),
            'Sin una fórmula sencilla, se comprueban muchos valores de x a los dos lados del punto y se redondea hacia abajo.',
        )
    )
    return found
