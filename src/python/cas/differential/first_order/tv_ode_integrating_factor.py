"""Linear equations of first order, by their integrating factor, and Bernoulli's, which become linear."""

import sympy as sp
from sympy import Abs, Add, Pow, S

from tv_board import equal
from tv_core import factor_latex, fresh_letter, simplest, spoken, to_latex as L
from tv_ode_isolating import exponential_of
from tv_ode_solutions import C, Solutions, in_cases, in_few_waves, primitive, said
from tv_print import sum_of
from tv_solutions import equation


def linear_parts(problem):
    """p and q of y′ + p·y = q, or None."""
    f, y = sp.expand(problem.f), problem.y
    if not f.is_polynomial(y) or sp.degree(f, y) > 1:
        return None
    return simplest(-f.coeff(y, 1)), simplest(f.coeff(y, 0))


def linear(problem):
    x, y = problem.x, problem.y
    parts = linear_parts(problem)
    if parts is None:
        return None
    p, q = parts
    found = Solutions(technique='Lineal de primer orden', constants=(C,))
    _normal_form(found, problem, p, q)
    found.explicit = [_by_integrating_factor(found, p, q, x, y)]
    return found.add(
        f'Despejar {y}', said(found, y), 'La constante también se divide: por eso se escribe al integrar y no al final.'
    )


def _normal_form(found, problem, p, q):
    y = problem.y
    if problem.n != 1 or sp.expand(problem.m - (p * y - q)) != 0 or problem.typed_differentials:
        found.add('Forma normal', f'{_lhs(y, p)} = {L(q)}', f'Con {y}′ sola, se ve qué multiplica a {y}.')


def _lhs(y, p):
    if p == 0:
        return f"{L(y)}'"
    if p == 1:
        return f"{L(y)}' + {L(y)}"
    if p == -1:
        return f"{L(y)}' - {L(y)}"
    negative = p.could_extract_minus_sign()
    size = -p if negative else p
    return f"{L(y)}' {'-' if negative else '+'} {L(size * y)}"


def _by_integrating_factor(found, p, q, x, y):
    """Solves y′ + p·y = q, telling the steps up to μ·y = …; gives y."""
    inner = primitive(p, x)
    mu = exponential_of(inner)
    why = f'En {y}′ + p·{y} = q, μ = e^(∫p dx) convierte el lado izquierdo en la derivada de un producto.'
    if inner.has(Abs):
        why += f' Se toma {x} > 0.' if inner.has(Abs(x)) else ''
    shown = rf'e^{{{integral_latex(p, x)}}}'
    found.add('Factor integrante', equal(r'\mu', shown, L(mu)), why)
    product = simplest(sp.powsimp(sp.expand(mu * q)))
    found.add('Multiplicar por μ', equal(rf"\left({L(mu * y)}\right)'", L(product)), None)
    right = primitive(product, x)
    found.add('Integrar los dos lados', equal(L(mu * y), f'{L(right)} + C' if right != 0 else 'C'))
    return _spread(right, mu) + C / mu


def _spread(right, mu):
    return in_cases(right / mu) if right.has(sp.Piecewise) else in_few_waves(simplest(sp.powsimp(sp.expand(right / mu))))


def integral_latex(f, x):
    if f.could_extract_minus_sign() and not f.is_Add:
        return f'-{integral_latex(-f, x)}'
    above, below = sp.fraction(f)
    if below != 1 and above == 1:
        return rf'\int \frac{{d{L(x)}}}{{{L(below)}}}'
    if f == 1:
        return rf'\int d{L(x)}'
    return rf'\int {factor_latex(f) if f.is_Add else L(f)}\,d{L(x)}'


def bernoulli_parts(problem):
    """p, q and n of y′ + p·y = q·yⁿ, or None."""
    f, y = sp.expand(problem.f), problem.y
    powers = {}
    for term in Add.make_args(f):
        factor, rest = term.as_independent(y, as_Add=False)
        base, power = (y, S.One) if rest == y else rest.as_base_exp()
        if base != y or not power.is_number:
            return None
        powers[power] = powers.get(power, 0) + factor
    p = -powers.pop(S.One, S.Zero)
    if len(powers) != 1:
        return None
    n, q = powers.popitem()
    return simplest(p), simplest(q), n


def bernoulli(problem):
    x, y = problem.x, problem.y
    parts = bernoulli_parts(problem)
    if parts is None:
        return None
    p, q, n = parts
    v = fresh_letter('vwzs', x, y)
    found = Solutions(technique='Ecuación de Bernoulli', constants=(C,))
    lost = f' Se aparta {y} = 0, que también es solución.' if n > 0 else ''
    divided = rf"\frac{{{L(y)}'}}{{{L(y**n)}}}" if n > 0 else f"{L(y**-n)} {L(y)}'"
    second = L(p * y ** (1 - n))
    found.add(
        f'Dividir entre {spoken(y**n)}' if n > 0 else f'Multiplicar por {spoken(y**-n)}',
        f'{divided if p == 0 else sum_of([divided, second])} = {L(q)}',
        f'Es de Bernoulli, con exponente {spoken(n)}.{lost}',
    )
    m = 1 - n
    vp, vq = simplest(m * p), simplest(m * q)
    found.add(
        f'Cambio {v} = {spoken(y**m)}',
        f'{_lhs(v, vp)} = {L(vq)}',
        f'{v}′ = {spoken(m * y ** (m - 1))}·{y}′: con ese cambio la ecuación es lineal.',
    )
    value = _by_integrating_factor(found, vp, vq, x, v)
    found.add(f'Despejar {v}', equation(v, value))
    if m.is_Integer and m % 2 == 0:
        found.implicit = (y ** abs(m), value if m > 0 else 1 / value)
    elif m.is_Integer and abs(m) == 1:
        found.explicit = [1 / value if m == -1 else value]
    else:
        found.explicit = [Pow(value, 1 / m)]
    found.singular = [S.Zero] if n > 0 else []
    return found.add(
        'Deshacer el cambio', said(found, y), f'Ningún valor de C da {y} = 0: se añade aparte.' if n > 0 else None
    )
