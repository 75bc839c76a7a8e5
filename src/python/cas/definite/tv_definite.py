"""Definite integrals between numbers: Barrow's rule where it applies, and the decimal value where no formula comes."""

import math
from dataclasses import dataclass, field

import sympy as sp
from sympy import S

from tv_board import equal
from tv_core import UserError, inexact_result, result, spoken, step, steps_ending_in, to_latex as L, value_at
from tv_corners import stretches, without_square_roots
from tv_forms import shortest_number
from tv_improper_steps import by_limits, singularities, why_infinite_inside, why_no_end, why_too_large
from tv_integral_moves import integral
from tv_integral_story import MOST_STEPS
from tv_integral_table import slope_of
from tv_limit_values import Way
from tv_limits import limit_of
from tv_measure import Measure
from tv_patience import within
from tv_primitives import general_antiderivative, school_antiderivative
from tv_quadrature import confirms, numeric_integral, settled_integral
from tv_values import exact_at, has_value, is_real_throughout

# Seconds for each general algorithm. With both lost, the decimal value still comes within five.
PATIENCE = 1.5


@dataclass(frozen=True)
class Worked:
    """The value of an integral: exact, a Float when only numbers give it, nan when it diverges."""

    value: sp.Expr
    steps: list = field(default_factory=list)


class NotReal(UserError):
    """The integrand has no real value on a part of the interval."""


def definite(f, x, a, b, question):
    """The answer record for ∫ₐᵇ f dx, without other letters."""
    found = worked(f, x, a, b)
    if found.value is S.NaN:
        latex, steps = r'\text{diverge}', found.steps
        if not steps or not steps[-1]['latex'].endswith(latex):
            whole = rf'{integral(f, x, a, b)}\ {latex}'
            steps = [*steps, step('Conclusión', whole, 'La integral no tiene un valor finito.')]
        warnings = ['La integral diverge.']
        return result(
            S.NaN, text='diverge', latex=latex, numeric=False, steps=steps, warnings=warnings, inputLatex=question
        )
    if found.value.is_Float and not found.steps:
        return inexact_result(found.value, question)
    return result(found.value, steps=steps_ending_in(found.steps, L(found.value)), inputLatex=question)


def worked(f, x, a, b, exact=True):
    """∫ₐᵇ f dx with its steps, confirmed by numbers. Raises UserError when nothing gives a value.

    Without `exact`, no general algorithm is asked where numbers give the value.
    """
    if a == b:
        return Worked(S.Zero, [step('Intervalo sin longitud', equal(integral(f, x, a, b), '0'))])
    if not (a.is_extended_real and b.is_extended_real):
        raise UserError('Los límites deben ser números reales, ∞ o −∞.')
    if f.has(S.ImaginaryUnit):
        return _by_parts_of_a_complex(f, x, a, b)
    if a > b:
        return _reversed(f, x, a, b)
    if leaves_the_reals(f, x, a, b):
        raise NotReal(f'La función no toma valores reales en todo el intervalo de {spoken(a)} a {spoken(b)}.')
    for method in _PLAIN_METHODS:
        found = method(f, x, a, b)
        if found is not None and (found.value is not S.NaN or not _settles(f, x, a, b)):
            return found
    if told := why_infinite_inside(f, x, a, b, only_awkward=False):
        return Worked(S.NaN, [told])
    number = numeric_integral(f, x, a, b)
    if number == 0 and a == -b and sp.expand(f + f.subs(x, -x)) == 0:
        why = 'f(−x) = −f(x) y el intervalo es simétrico: las dos mitades se cancelan.'
        return Worked(S.Zero, [step('Función impar', equal(integral(f, x, a, b), '0'), why)])
    if number is None or exact:
        patience = PATIENCE if number is not None else 4  # without a decimal to fall back on, there is no hurry
        for method in (_by_general_primitive, _by_algorithm):
            found = method(f, x, a, b, patience)
            if found is not None and (found.value is not S.NaN or number is None):
                return found
    if number is None:
        raise UserError('No pude calcular esta integral.')
    return Worked(sp.Float(number))


def leaves_the_reals(f, x, a, b):
    """Whether f, or a part of it, is not real on some stretch between the numbers a < b: cos √x has no value left of 0."""
    start = float(a) if a.is_finite else min(-50.0, float(b) - 50 if b.is_finite else 0)
    end = float(b) if b.is_finite else max(50.0, start + 50)
    shares = (1e-5, *((i + 0.39) / 41 for i in range(41)), 1 - 1e-5)
    if not all(is_real_throughout(f, {x: start + (end - start) * share}) for share in shares):
        return True
    far = [sign * 137 * 10**size for sign, way in ((1, b), (-1, a)) if way.is_infinite for size in (0, 1, 3)]
    return any(isinstance(value_at(f, {x: point}), complex) and Measure(f).sign({x: S(point)}) is None for point in far)


def _settles(f, x, a, b):
    """Whether numbers find a value, also close to each place without one: e⁻ˣ/(x − 60) is tiny there from 0 to ∞."""
    if settled_integral(f, x, a, b, halvings=60) is None:
        return False
    for point in singularities(f, x, a, b):
        near = sp.Rational(1, 1000) * max(1, abs(point))
        for start, end in ((max(a, point - near), point), (point, min(b, point + near))):
            if start < end and settled_integral(f, x, start, end, halvings=60) is None:
                return False
    return True


def primitive_steps(F, x, steps):
    """The steps that led to a primitive, ending in F(x) = …"""
    last = step('Hallar una primitiva', equal(f'F({L(x)})', L(F)), 'Basta una cualquiera, sin C: al restar se iría.')
    return [*steps[:-1], last] if len(steps) < MOST_STEPS and steps_ending_in(steps, L(F)) else [last]


def _reversed(f, x, a, b):
    found = worked(f, x, b, a)
    if not found.steps or found.value is S.NaN:
        return Worked(-found.value, found.steps)
    whole = integral(f, x, a, b)
    turn = step('Invertir los límites', equal(whole, f'-{integral(f, x, b, a)}'), 'Al invertirlos cambia el signo.')
    return Worked(-found.value, [turn, *found.steps, step('Cambiar el signo', equal(whole, L(-found.value)))])


def _by_parts_of_a_complex(f, x, a, b):
    parts = [sp.expand(part) for part in f.as_real_imag()]
    if any(part.has(S.ImaginaryUnit, sp.re, sp.im, sp.arg) for part in parts):
        raise UserError('No pude calcular esta integral.')
    value = worked(parts[0], x, a, b).value + S.ImaginaryUnit * worked(parts[1], x, a, b).value
    if value is S.NaN:
        return Worked(value)
    why = 'La parte real y la imaginaria se integran por separado.'
    return Worked(value, [step('Integrar cada parte', equal(integral(f, x, a, b), L(value)), why)])


def _with_impulses(f, x, a, b):
    if not f.has(sp.DiracDelta):
        return None
    value = within(PATIENCE, lambda: sp.integrate(f, (x, a, b)))
    if value is None or value.has(sp.Integral) or not has_value(value):
        raise UserError('No pude calcular esta integral.')
    why = 'El impulso solo deja el valor en su punto.'
    return Worked(value, [step('Impulso', equal(integral(f, x, a, b), L(value)), why)])


def _by_stretches(f, x, a, b):
    """|x|, max or the whole part: a plain function on each stretch."""
    pieces = within(PATIENCE, lambda: stretches(f, x, a, b))
    if not pieces:
        return None
    total = S.Zero
    for start, end, plain in pieces:
        try:
            total += worked(plain, x, start, end).value
        except NotReal:  # f is real: what stands between the bars changed its sign at a pole
            return None
        if total.has(sp.Float) and not f.has(sp.Float):  # one stretch had no closed form: the others would cost as much
            whole = numeric_integral(f, x, a, b)
            if whole is not None:
                return Worked(sp.Float(whole))
    if total is S.NaN or total.has(sp.Float):
        return Worked(total.evalf())
    if confirms(total, f, x, a, b) is False:
        return None
    total = shortest_number(total)
    parts = [integral(plain, x, start, end) for start, end, plain in pieces]
    if len(parts) > 4:
        parts = [*parts[:2], r'\cdots', parts[-1]]
    if len(parts) > 1:
        title, why = 'Partir donde cambia', 'En cada tramo la función se escribe de una sola manera.'
    else:
        title = 'Escribir sin barras' if f.has(sp.Abs) else 'Escribir en el intervalo'
        why = 'En todo el intervalo se escribe de una sola manera.'
    barrow = step('Regla de Barrow', equal('', L(total)), 'Se aplica en cada tramo.' if len(parts) > 1 else None)
    return Worked(total, [step(title, equal(integral(f, x, a, b), ' + '.join(parts)), why), barrow])


def _without_end(f, x, a, b):
    told = within(PATIENCE, lambda: why_no_end(f, x, a, b))
    return told and Worked(S.NaN, [told])


def _with_awkward_pole(f, x, a, b):
    told = why_infinite_inside(f, x, a, b)
    return told and Worked(S.NaN, [told])


def _without_root(f, x, a, b):
    plain = without_square_roots(f, x)
    if plain == f:
        return None
    found = worked(plain, x, a, b)
    told = step(
        'Quitar la raíz del cuadrado', equal(L(f), L(plain)), 'Dentro de la raíz hay un cuadrado, y √(u²) = |u|.'
    )
    return Worked(found.value, found.steps and [told, *found.steps])


def _by_school_primitive(f, x, a, b):
    found = within(2 * PATIENCE, lambda: school_antiderivative(f, x, constant=False))
    return found and _by_barrow(f, x, a, b, *found)


def _by_general_primitive(f, x, a, b, patience):
    here = sp.Symbol(x.name, positive=True) if a >= 0 else x  # it need not hold left of 0
    try:
        F, steps = general_antiderivative(f.subs(x, here), here, False, patience)
    except UserError:
        return None
    return _by_barrow(f, x, a, b, F.subs(here, x), steps)


def _by_barrow(f, x, a, b, F, steps):
    breaks = singularities(f, x, a, b)
    if a.is_infinite or b.is_infinite or breaks:
        found = by_limits(f, x, a, b, breaks, F)
        return found and Worked(*found)
    value = shortest_number(exact_at(F, {x: b}) - exact_at(F, {x: a}))
    if not _stands(value, f, x, a, b):
        return _around_jumps(f, x, a, b, F)
    why = f'Se puede aplicar porque el integrando es continuo en [{spoken(a)}, {spoken(b)}].'
    barrow = step('Regla de Barrow', equal(integral(f, x, a, b), f'F({L(b)}) - F({L(a)})', L(value)), why)
    return Worked(value, [*primitive_steps(F, x, steps), barrow])


def _stands(value, f, x, a, b):
    """Numbers give up on sen x up to 10⁶, or on eˣ up to 1000; but then nothing can break, and Barrow needs no check."""
    entire = all(
        isinstance(part, (sp.sin, sp.cos, sp.exp, sp.sinh, sp.cosh))
        or part.is_Pow
        and (part.exp.is_Integer and part.exp > 0 or part.base.is_number)
        for part in f.atoms(sp.Function, sp.Pow)
        if part.has(x)
    )
    return entire or confirms(value, f, x, a, b)


def _around_jumps(f, x, a, b, F):
    """A primitive with a tangent jumps although f does not."""
    jumps = sorted({point for part in F.atoms(sp.tan) for point in tangent_poles(part.args[0], x, a, b)}, key=float)
    cuts = sorted({a, *jumps, b}, key=float)
    if not jumps or len(cuts) > 40:
        return None
    pieces = list(zip(cuts, cuts[1:]))
    ends = [(limit_of(F, Way(x, start, '+')), limit_of(F, Way(x, end, '-'))) for start, end in pieces]
    value = None if any(None in pair for pair in ends) else sum(top - bottom for bottom, top in ends)
    if value is None or not confirms(value, f, x, a, b):
        return None
    value, whole = shortest_number(value), integral(f, x, a, b)
    parts = ' + '.join(integral(f, x, *piece) for piece in pieces)
    why = f'Tiene un salto en {spoken(jumps[0])}: Barrow no sirve de extremo a extremo.'
    told = [
        step('Hallar una primitiva', equal(f'F({L(x)})', L(F)), why),
        step(
            'Partir en los saltos',
            equal(whole, parts) if 1 < len(pieces) < 4 else whole,
            'En cada tramo se aplica Barrow, con límites en los extremos.',
        ),
        step('Sumar los tramos', equal('', L(value))),
    ]
    return Worked(value, told)


def tangent_poles(u, x, a, b):
    """Where tan u has no value on [a, b], for a first-degree u."""
    slope = slope_of(u, x)
    if slope is None:
        return []
    first, last = sorted(float(u.subs(x, end)) for end in (a, b))
    turns = range(int(first // math.pi) - 1, int(last // math.pi) + 2)[:100]
    points = [(sp.pi / 2 + k * sp.pi - u.subs(x, 0)) / slope for k in turns]
    return [point for point in points if a <= point <= b]


def _by_comparison(f, x, a, b):
    told = why_too_large(f, x, a, b, singularities(f, x, a, b))
    return told and Worked(S.NaN, [told])


def _by_terms(f, x, a, b):
    """(1 + sen x)/x² from 1 to ∞: each term has a value, but numbers find none for the waves that fade out slowly."""
    total, terms = S.Zero, sp.Add.make_args(sp.expand(f))
    if not (a.is_infinite or b.is_infinite) or not f.has(sp.sin, sp.cos) or not 2 <= len(terms) <= 4:
        return None
    for term in terms:
        try:
            value = worked(term, x, a, b).value
        except UserError:
            return None
        if value is S.NaN or value.has(sp.Float) and not f.has(sp.Float):
            return None
        total += value
    total, parts = shortest_number(total), ' + '.join(integral(term, x, a, b) for term in terms)
    why = 'Cada término se integra por su lado: todas las partes son finitas.'
    return Worked(total, [step('Separar la integral', equal(integral(f, x, a, b), parts, L(total)), why)])


_PLAIN_METHODS = (
    _with_impulses,
    _with_awkward_pole,
    _by_stretches,
    _without_end,
    _without_root,
    _by_school_primitive,
    _by_comparison,
    _by_terms,
)


def _by_algorithm(f, x, a, b, patience):
    value = by_general_algorithm(f, x, a, b, patience)
    if value is None or not confirms(value, f, x, a, b):
        return None
    value = shortest_number(value)
    why = 'No sale de una primitiva. El valor se obtuvo con un algoritmo general, y se comprobó con números.'
    return Worked(value, [step('Sin método de clase', equal(integral(f, x, a, b), L(value)), why)])


def by_general_algorithm(f, x, a, b, patience):
    """SymPy's value, unchecked, when it is finite and in a form that a student can read; else None."""
    try:
        value = within(patience, lambda: sp.integrate(f, (x, a, b)))
    except Exception:  # its algorithms fail in every way
        return None
    unfit = (sp.Integral, sp.meijerg, sp.hyper, sp.lerchphi, sp.exp_polar, sp.Piecewise, sp.AccumBounds, sp.RootSum, S.ImaginaryUnit)
    return None if value is None or value.has(*unfit) or not has_value(value) else value
