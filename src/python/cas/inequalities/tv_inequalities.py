"""Inequalities with one unknown: of first degree by moving terms, the others by the signs between critical points."""

from dataclasses import replace

import sympy as sp
from sympy import Abs, Add, Interval, S, Union

from tv_core import UserError, simplest, spoken, to_latex as L
from tv_domain import conditions
from tv_equations import solve_equation
from tv_measure import difference
from tv_periods import is_bounded, period_of, waves
from tv_regions import SIGNS, Region, region_latex
from tv_root_checks import kernels
from tv_signs import Signs
from tv_solutions import OR, in_order, stacked

FLIPPED = {'<': '>', '<=': '>=', '>': '<', '>=': '<='}


def solve_inequality(left, sign, right, unknown, typed=None, brackets=False):
    """The region where it holds, at least within the unknown's span. `typed` is left − right with nothing cancelled."""
    x = unknown.symbol
    typed = difference(left, right) if typed is None else typed
    whole = sp.expand(left - right) if left.is_polynomial(x) and right.is_polynomial(x) else left - right
    if sign != '!=' and not conditions(typed, x):
        if whole.is_number:
            return _without_unknown(whole, sign, unknown)
        if whole.is_polynomial(x) and sp.degree(whole, x) == 1:
            return _first_degree(left, sign, right, unknown, brackets)
        found = list(kernels(left, x) | kernels(right, x))
        if len(found) == 1 and isinstance(found[0], Abs) and whole.free_symbols == {x}:
            region = _absolute(whole, found[0], sign, left, right, unknown)
            if region is not None:
                return region
    if typed.free_symbols - {x}:
        raise UserError('Con letras en los coeficientes, el resultado depende de sus signos: dales un valor.')
    return _by_signs(right, whole, typed, sign, unknown)


def solve_chain(links, unknown):
    """Several inequalities that must all hold: 0 < x < 5, or sen x > 0 with 0 ≤ x ≤ 2π. Each is (relation, typed)."""
    x, region = unknown.symbol, Region(S.Reals)
    period = period_of(sp.Tuple(*(typed for _, typed in links)), x)
    if period is not None:
        region.set = Interval(0, period)
    # The waves come last: by then the others have said where to look.
    for relation, typed in sorted(links, key=lambda link: bool(waves(link[1], x))):
        if region.set.is_empty:
            break
        within = replace(unknown, span=hull(region.set)) if waves(typed, x) else unknown
        part = solve_inequality(relation.lhs, relation.rel_op, relation.rhs, within, typed)
        if part.period is not None:
            raise UserError('Indica un intervalo con sus dos extremos, como 0 <= x <= 2pi.')
        if waves(typed, x):
            region.steps += part.steps
        elif not (x in relation.args and (relation.lhs.is_number or relation.rhs.is_number)):
            given = rf'{L(relation.lhs)} {SIGNS[relation.rel_op]} {L(relation.rhs)} \;\Rightarrow'
            region.add('Resolver una parte', stacked(given, region_latex(part, unknown)))
        region.warnings += part.warnings
        region.set = region.set.intersect(part.set)
    if period is not None:
        region.repeat(period)
    if region.steps and region.steps[-1]['latex'] == region_latex(region, unknown):
        return region
    return region.end(unknown, 'Tomar lo común', 'Deben cumplirse todas a la vez.')


def domain_of(typed, unknown):
    """The numbers that the roots, logarithms and denominators of an expression allow, leaving aside those with waves."""
    numbers = S.Reals
    for inside, sign in conditions(typed, unknown.symbol):
        if not waves(inside, unknown.symbol):
            numbers = numbers.intersect(solve_inequality(inside, sign, S.Zero, replace(unknown, span=S.Reals)).set)
    return numbers


def hull(numbers):
    """A closed interval that holds a set, and is more than a point."""
    if numbers.is_empty:
        return Interval(0, 1)
    return Interval(numbers.inf, numbers.sup if numbers.sup != numbers.inf else numbers.inf + 1)


def _without_unknown(whole, sign, unknown):
    true = bool(sp.Rel(sp.simplify(whole), 0, sign))
    region = Region(S.Reals if true else S.EmptySet)
    region.add(
        'Simplificar',
        f'{L(whole)} {SIGNS[sign]} 0',
        f'{unknown.symbol} desaparece, y lo que queda es {"cierto" if true else "falso"} siempre.',
    )
    return region.end(unknown)


def _first_degree(left, sign, right, unknown, brackets):
    x, region = unknown.symbol, Region()
    flat_left, flat_right = sp.expand(left), sp.expand(right)

    def say(title, a, b, why=None):
        region.add(title, f'{L(a)} {SIGNS[sign]} {L(b)}', why)

    if brackets or (flat_left, flat_right) != (left, right):
        say('Quitar paréntesis', flat_left, flat_right)
    scale = sp.ilcm(1, *(term.as_coeff_Mul()[0].q for side in (flat_left, flat_right) for term in Add.make_args(side)))
    if scale > 1:
        flat_left, flat_right = sp.expand(scale * flat_left), sp.expand(scale * flat_right)
        say(
            'Quitar denominadores',
            flat_left,
            flat_right,
            f'Se multiplica por {scale}, que es positivo: el signo de la desigualdad no cambia.',
        )
    a = flat_left.coeff(x, 1) - flat_right.coeff(x, 1)
    b = flat_right.coeff(x, 0) - flat_left.coeff(x, 0)
    if not a.is_number:
        raise UserError(f'El resultado depende del signo de {spoken(a)}: dale un valor.')
    if (flat_left, flat_right) != (a * x, b):
        say('Agrupar', a * x, b)
    bound = simplest(b / a)
    if a < 0:
        sign = FLIPPED[sign]
    if a != 1:
        say(
            f'Despejar {x}',
            x,
            bound,
            (
                f'Se divide entre {spoken(a)}, negativo: la desigualdad se invierte.'
                if a < 0
                else f'Se divide entre {spoken(a)}, positivo: la desigualdad se conserva.'
            ),
        )
    if not region.steps:
        say(f'Despejar {x}', x, bound)
    region.set = {
        '<': Interval.open(-S.Infinity, bound),
        '<=': Interval(-S.Infinity, bound),
        '>': Interval.open(bound, S.Infinity),
        '>=': Interval(bound, S.Infinity),
    }[sign]
    return region


def _absolute(whole, bar, sign, left, right, unknown):
    """|A| < c lies between −c and c; |A| > c outside."""
    x = unknown.symbol
    factor, rest = whole.coeff(bar, 1), whole.coeff(bar, 0)
    if rest.has(x) or sp.expand(factor * bar + rest - whole) != 0:
        return None
    if not factor.is_number or not bar.args[0].is_polynomial(x) or sp.degree(bar.args[0], x) != 1:
        return None
    value = simplest(-rest / factor)
    sign = FLIPPED[sign] if factor < 0 else sign
    region, inside = Region(), bar.args[0]
    if (left, right) != (bar, value):
        region.add('Despejar el valor absoluto', f'{L(bar)} {SIGNS[sign]} {L(value)}')
    within = sign in ('<', '<=')
    if value < 0 or (value == 0 and sign in ('<', '>=')):
        region.set = S.EmptySet if within else S.Reals
        return region.end(unknown, why='Un valor absoluto nunca es negativo.')
    if within:
        region.add(
            'Quitar el valor absoluto',
            f'{L(-value)} {SIGNS[sign]} {L(inside)} {SIGNS[sign]} {L(value)}',
            'La distancia al 0 es menor: está entre los dos.',
        )
    else:
        region.add(
            'Quitar el valor absoluto',
            rf'{L(inside)} {SIGNS[FLIPPED[sign]]} {L(-value)}{OR}{L(inside)} {SIGNS[sign]} {L(value)}',
            'La distancia al 0 es mayor: está a un lado o al otro.',
        )
    slope, start = inside.coeff(x, 1), inside.coeff(x, 0)
    low, high = in_order([(-value - start) / slope, (value - start) / slope])
    strict = sign in ('<', '>')
    region.set = (
        Interval(low, high, strict, strict)
        if within
        else Union(Interval(-S.Infinity, low, True, strict), Interval(high, S.Infinity, strict, True))
    )
    return (
        region if region.steps[-1]['latex'] == region_latex(region, unknown) else region.end(unknown, f'Despejar {x}')
    )


def _by_signs(right, whole, typed, sign, unknown):
    x, region = unknown.symbol, Region()
    is_fraction = kernels(whole, x) <= {x}
    if right != 0:
        divides = is_fraction and not whole.is_polynomial(x)
        why = 'No se multiplica por el denominador: su signo no se conoce.' if divides else None
        region.add('Pasar todo a un lado', f'{L(whole)} {SIGNS[sign]} 0', why)
    numerator = whole
    if is_fraction:
        numerator, below = (sp.factor(part) for part in sp.fraction(sp.together(whole)))
        shape = numerator / below if below.has(x) else sp.factor(whole)
        if L(shape) != L(whole):
            region.add('Reunir en una fracción' if below.has(x) else 'Factorizar', f'{L(shape)} {SIGNS[sign]} 0')
    if waves(typed, x) and not is_bounded(unknown.span):
        unknown = replace(unknown, span=hull(domain_of(typed, unknown).intersect(unknown.span)))
    zeros = solve_equation(numerator, S.Zero, unknown, depth=1)
    signs = Signs(typed, zeros.roots, unknown)
    region.warnings += [warning for warning in zeros.warnings if not is_bounded(signs.span)]
    return signs.choose(region, sign, name_points=not is_fraction)
