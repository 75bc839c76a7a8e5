"""The operation `taylor_info`: a Taylor polynomial, its general term and its radius, as a record for the apps to show."""

import json

import sympy as sp

from tv_calc_lab_base import expr_of, only_var, ptext, value_of
from tv_core import UserError, result, spoken, sym, to_latex as L, to_text
from tv_general_term import k, pattern_of
from tv_integral_moves import bracketed
from tv_patience import within
from tv_power_series import NoRule, NoSeries, taylor
from tv_series import MOST, strays, written

_ENTIRE = (sp.exp, sp.sin, sp.cos, sp.sinh, sp.cosh, sp.erf)


def op_taylor_info(request):
    """`expr` about `point` up to the degree `order`; with `term`, the general term too. The answer's text is JSON."""
    x, f = sym('x'), expr_of(request)
    only_var(f, x)
    a, n = value_of({'point': request.get('point') or '0'}, 'point', 'el centro'), request.get('order', 6)
    if not a.is_real:
        raise UserError('El centro debe ser un número real.')
    if not isinstance(n, int) or not 0 <= n <= MOST:
        raise UserError(f'El grado debe ser un entero entre 0 y {MOST}.')
    try:
        coefficients = taylor(f, x, a, n)
    except NoRule:
        raise UserError('No sé desarrollar esta función de forma exacta.') from None
    except NoSeries:
        raise UserError(f'La función no tiene serie de Taylor en x = {spoken(a)}.') from None
    terms = [(power, c) for power, c in enumerate(coefficients) if c != 0]
    if strays(f, sp.Add(*(c * (x - a) ** power for power, c in terms)), x, a, n):
        raise UserError('Los valores cerca del centro no confirman el desarrollo que encontré.')
    info = {
        'a': to_text(a),
        'aLatex': L(a),
        'coeffs': [L(c) for c in coefficients],
        'poly': written(terms, x, a)[0],
        'polyText': ' + '.join(f'({ptext(c)})*({ptext(x - a)})^{power}' for power, c in terms) or '0',
    }
    pattern = within(2, lambda: pattern_of(f, x, a)) if not f.is_polynomial(x) else None
    if pattern and request.get('term'):
        info['sum'] = _series(pattern, x, a)
    info.update(_by_ratio(pattern, a) if pattern else _by_singularities(f, x, a))
    return result(0, text=json.dumps(info, ensure_ascii=False), latex=info['poly'], numeric=False)


def _series(pattern, x, a):
    coefficient, power, start = pattern.term()
    base = L(x) if a == 0 else rf'\left({L(x - a)}\right)'
    front = '' if coefficient == 1 else bracketed(coefficient)
    head = f'{written(pattern.head, x, a)[0]} + ' if pattern.head else ''
    return rf'{head}\sum_{{{k}={start}}}^{{\infty}} {front}\, {base}^{{{L(power)}}}'


def _by_ratio(pattern, a):
    radius = pattern.radius
    after = f'c_{{k+{pattern.gap}}}'
    limit = L(abs(pattern.scale)) if radius.is_finite else '0'
    found = _radius(radius, rf'Criterio del cociente: \lim_{{k\to\infty}}\left|\frac{{{after}}}{{c_k}}\right| = {limit}')
    if radius.is_finite:
        found['ends'] = [{'x': L(a + side * radius), 'conv': pattern.converges_at(side)} for side in (-1, 1)]
    return found


def _by_singularities(f, x, a):
    """Nothing for a function whose singularities are not known for sure."""
    parts = [part for part in f.atoms(sp.Function, sp.Pow) if part.has(x)]
    if all(map(_is_entire, parts)):
        return _radius(sp.oo, r'Función entera: \text{no tiene singularidades en }\mathbb{C}')
    if not f.is_rational_function(x):
        return {}
    below = sp.Poly(sp.fraction(sp.cancel(f))[1], x)
    if below.degree() < 1:
        return _by_singularities(sp.cancel(f), x, a)
    poles = sp.roots(below, cubics=False, quartics=False, multiple=True)
    if len(poles) < below.degree():
        return {}
    pole = min(poles, key=lambda pole: abs(complex(pole - a)))
    radius = sp.simplify(abs(pole - a))
    ends = [{'x': L(a + side * radius), 'conv': False} for side in (-1, 1)]  # beside a pole the terms do not tend to 0
    return {**_radius(radius, rf'Distancia al polo más cercano en \mathbb{{C}}: z = {L(pole)}'), 'ends': ends}


def _is_entire(part):
    if not part.is_Pow:
        return isinstance(part, _ENTIRE)
    return part.base.is_number and part.base.is_positive or part.exp.is_Integer and part.exp > 0


def _radius(radius, method):
    size = {'radiusNum': float(radius)} if radius.is_finite else {}
    return {'radius': L(radius), 'radiusMethod': method, 'radiusInf': not radius.is_finite, **size}
