"""An area, a length or a volume as a sum of integrals, told on the board; and how such answers are drawn."""

import sympy as sp
from sympy import S

from tv_board import equal
from tv_calc_lab_base import curve, expr_of, only_var, ptext, value_of
from tv_core import UserError, result, step, to_latex as L
from tv_definite import worked
from tv_forms import root_of, shortest_number
from tv_integral_moves import bracketed, integral
from tv_limit_values import JUMPS
from tv_values import has_value

MOST_PARTS = 12


def function_of(request, x, key='expr', description='la función'):
    f = expr_of(request, key, description)
    only_var(f, x)
    if not has_value(f) or f.has(sp.I):
        raise UserError('La función no toma valores reales: revisa su dominio.')
    return f


def limits_of(request):
    """The two limits, real or infinite, in any order."""
    ends = value_of(request, 'lower', 'el límite a'), value_of(request, 'upper', 'el límite b')
    if not all(end.is_extended_real for end in ends):
        raise UserError('Los límites deben ser números reales, ∞ o −∞.')
    return ends


def interval_of(request):
    a, b = limits_of(request)
    if a.is_infinite or b.is_infinite or not a < b:
        raise UserError('Se necesita a < b (números finitos).')
    return a, b


def total_of(name, parts, x, factor=S.One):
    """(value, steps) of `factor` times the sum of the integrals (f, a, b). The value is nan when one of them diverges."""
    if len(parts) > MOST_PARTS:
        raise UserError('La región tiene demasiados tramos: elige un intervalo más corto.')
    found = [worked(f, x, a, b) for f, a, b in parts]
    shown = [integral(f, x, a, b) for f, a, b in parts]
    if len(parts) == 1 and found[0].steps:
        steps = list(found[0].steps)
    else:
        steps = [
            step('Integrar' if len(parts) == 1 else f'Integrar el tramo {number}', stated(whole, part.value))
            for number, (whole, part) in enumerate(zip(shown, found), 1)
        ]
    value = factor * sum(part.value for part in found)
    value = value.evalf() if value.has(sp.Float) else shortest_number(value)
    title = 'Sumar los tramos' if len(parts) > 1 else 'Resultado'
    return value, [*steps, step(title, stated(name, value))]


def sum_of_integrals(factor, bodies, x):
    """LaTeX of `factor` times each integral (LaTeX of the integrand, a, b), added up."""
    front = '' if factor == 1 else bracketed(factor)
    return ' + '.join(rf'{front}\int_{{{L(a)}}}^{{{L(b)}}} {body}\, d{L(x)}' for body, a, b in bodies)


def stated(name, value):
    """`name = value`; ≈ for a decimal."""
    if value is S.NaN:
        return rf'{name}\ \text{{diverge}}'
    if value.has(sp.Float):
        return equal(name, L(value.evalf()), sign=r'\approx')
    return equal(name, L(value))


def measured(name, value, steps, warnings=(), **fields):
    """The answer record of a measure."""
    latex = stated(name, value)
    if value is S.NaN:
        warnings = [*warnings, 'La integral diverge.']
        return result(value, text='diverge', latex=latex, numeric=False, steps=steps, warnings=warnings, **fields)
    if value.has(sp.Float):
        warnings = [*warnings, 'No encontré una forma cerrada: el valor es aproximado.']
    return result(value, latex=latex, steps=steps, warnings=warnings, **fields)


def arc_element(f, x):
    """(√(1 + f′²) as short as it gets, the step that finds it)."""
    if f.has(*JUMPS):
        raise UserError('La función puede tener saltos: mide cada tramo por separado.')
    slope = f.diff(x)
    element = root_of(1 + slope**2)
    told = equal(rf"\sqrt{{1 + f'({L(x)})^2}}", L(element))
    return element, step('Elemento de arco', told, 'Es la hipotenusa de un triángulo diminuto pegado a la curva.')


def area_plot(f, x, a, b):
    """f with the area under it. An infinite end is drawn as far as the view goes."""
    a, b = sorted((a, b))
    start = a if a.is_finite else (b - 8 if b.is_finite else -6)
    end = b if b.is_finite else (a + 8 if a.is_finite else 6)
    shade = {'expr': ptext(f), **{key: float(at) for key, at in (('a', a), ('b', b)) if at.is_finite}}
    margin = 0.15 * float(end - start)
    return {'curves': [curve(f, x, 'f')], 'shade': shade, 'xrange': [float(start) - margin, float(end) + margin]}
