"""The limit of f(x, y) at a point. Two paths that differ refute it; only a proof, never agreeing paths, says that it exists."""

from dataclasses import dataclass

import sympy as sp

from tv_board import rows
from tv_core import UserError, step, to_latex as L
from tv_field_forms import tidy
from tv_multi_base import conditions, is_continuous_at, is_elementary, read, real_at, symbols_of
from tv_patience import within
from tv_side_limits import Undecided, side_limit

r = sp.Symbol('r', positive=True)


@dataclass(frozen=True)
class Proof:
    value: sp.Expr
    title: str
    latex: str
    why: str


def limit(request):
    x, y = symbols_of('xy')
    x0, y0 = map(read, request['point'])
    f = read(request['f'], (x, y))
    # From here on x and y are measured from the point; `written` turns them back.
    g = f.xreplace({x: x + x0, y: y + y0})

    def written(expression):
        return L(expression.xreplace({x: x - x0, y: y - y0}))

    origin = {x: sp.S.Zero, y: sp.S.Zero}
    direct = real_at(g, origin) if is_continuous_at(g, origin) or not is_elementary(g) else None
    data = {'direct': None if direct is None else L(direct), 'paths': _families(g, x, y, written), 'polar': _polar(g, x, y)}
    asked = rf'\lim_{{(x,y)\to({L(x0)},{L(y0)})}} f'
    proof = next(filter(None, (within(3, lambda: way(g, origin, written)) for way in PROOFS)), None)
    reached = {}
    within(12, lambda: _follow_paths(g, x, y, written, reached, 1 if proof else 2))
    if proof and any(_are_equal(proof.value, value) for value in reached):  # a path shows that the domain comes up to the point
        steps = [step(proof.title, proof.latex, proof.why), step('Conclusión', f'{asked} = {L(proof.value)}')]
        verdict = {'verdict': 'existe' if proof.value.is_finite else 'infinito', 'value': L(proof.value), 'why': proof.why}
    elif len(reached) > 1 or sp.nan in reached:
        shown = {curve: r'\text{no existe}' if value is sp.nan else L(value) for value, curve in reached.items()}
        data['paths'] += [{'curve': curve, 'limit': value, 'depends': False} for curve, value in shown.items()]
        why = 'Por una trayectoria f no tiene límite.' if sp.nan in reached else 'Dos trayectorias dan límites distintos.'
        lines = rows(*(rf'{curve}:\quad {value}' for curve, value in shown.items()))
        steps = [step('Límites por trayectorias', lines, 'Si el límite existiera, sería el mismo por todas.'),
                 step('Conclusión', rf'{asked}\ \text{{no existe}}')]
        verdict = {'verdict': 'no-existe', 'why': why}
    else:
        steps = []
        why = 'Las trayectorias probadas coinciden, pero eso no lo demuestra.' if reached else 'No se pudo seguir ninguna trayectoria hasta el punto.'
        verdict = {'verdict': 'indeterminado', 'why': why}
    return {'data': {**data, **verdict}, 'steps': steps}


def _by_continuity(g, origin, written):
    if is_continuous_at(g, origin):
        value = real_at(g, origin)
        return Proof(value, 'Sustituir', f'f(x_0, y_0) = {L(value)}', 'f es continua en el punto: basta sustituir.')
    return None


def _by_cancelling(g, origin, written):
    short = sp.factor(g)
    if is_elementary(g) and is_continuous_at(short, origin):
        why = 'Al simplificar queda una función continua, que coincide con f en su dominio.'
        return Proof(real_at(short, origin), 'Simplificar', f'{written(g)} = {written(short)}', why)
    return None


def _by_inner_variable(g, origin, written):
    """f is a function of a single continuous expression."""
    if not is_elementary(g):
        return None
    [t] = symbols_of('t')
    parts = {part.as_independent(*origin, as_Add=False)[1] for part in sp.preorder_traversal(g) if isinstance(part, sp.Expr)}
    parts |= {part.as_independent(*origin, as_Add=True)[1] for part in parts}
    for u in sorted(parts, key=lambda part: (sp.count_ops(part), str(part))):
        if not u.free_symbols or not is_continuous_at(u, origin):
            continue
        outer, start = g.subs(u, t), real_at(u, origin)
        # SymPy's substitution may take a root of the wrong sign, so it is undone as a check.
        if outer.has(*origin) or sp.expand(outer.xreplace({t: u}) - g) != 0:
            continue
        values = {_side(outer, t, start, side) for side in ([1] if (u - start).is_nonnegative else [1, -1])} - {None}
        if len(values) == 1 and not values & {sp.nan, _UNKNOWN}:
            [value] = values
            latex = rows(rf't = {written(u)}\to {L(start)}', rf'{L(outer)}\to {L(value)}')
            return Proof(value, 'Cambio de variable', latex, 'f depende de una sola expresión continua: el límite es de una variable.')
    return None


def _by_bound(g, origin, written):
    """|f − L| is at most a function of r alone that tends to 0, where r² is x² + y² or a denominator like x⁴ + y²."""
    x, y = origin
    value = _side(g.xreplace({y: x}), x, sp.S.Zero, 1)
    if not (is_elementary(g) and isinstance(value, sp.Expr) and value.is_finite):
        return None
    for gauge in dict.fromkeys([x**2 + y**2, *(u for u, _ in conditions(g))]):
        reach = _reach(gauge, origin)
        for gap in (g - value, sp.factor(g - value)) if reach else ():
            bound = _bound(gap.subs(gauge, r**2), reach, origin)
            if bound is not None and _side(bound, r, sp.S.Zero, 1) == 0:
                size = f'f - {L(value)}' if value.is_positive else f'f + {L(-value)}' if value else 'f'
                latex = rows(rf'r = \sqrt{{{written(gauge)}}}', rf'\left|{size}\right| \le {L(bound)}\to 0')
                return Proof(value, 'Acotar', latex, 'Cerca del punto vale una cota que solo depende de r, no de θ, y tiende a 0.')
    return None


def _by_small_factors(g, origin, written):
    """sen(xy)/x is no larger than xy/x: a factor that tends to 0 gives way to a multiple of its argument."""
    if not is_elementary(g):
        return None
    larger, reasons = [], []
    for factor in sp.Mul.make_args(g):
        base, times = factor.as_base_exp()
        found = _larger(base, origin) if times.is_Integer and times > 0 else None
        larger.append(factor if found is None else found[0] ** times)
        reasons += [] if found is None else [found[1]]
    short = sp.factor(sp.Mul(*larger))
    if not reasons or not is_continuous_at(short, origin) or real_at(short, origin) != 0:
        return None
    latex = rf'|f| \le \left|{written(short)}\right|\to 0'
    return Proof(sp.S.Zero, 'Acotar', latex, f'Cerca del punto, {reasons[0]}, y lo demás se simplifica.')


def _larger(base, origin):
    """Something simpler that is at least as large as the factor near the point, and why; None when it does not tend to 0."""
    u = sp.Wild('u')
    for shape, bound, reason in _SMALL:
        found = base.match(shape(u)) or (-base).match(shape(u))
        inner = found and found[u]
        if inner is not None and inner.has(*origin) and is_continuous_at(inner, origin) and real_at(inner, origin) == 0:
            return bound(inner), reason
    return None


_SMALL = (
    (sp.sin, lambda u: u, '|sen u| ≤ |u|'),
    (sp.atan, lambda u: u, '|arctan u| ≤ |u|'),
    (sp.tan, lambda u: 2 * u, '|tan u| ≤ 2|u|'),
    (lambda u: sp.exp(u) - 1, lambda u: 2 * u, '|eᵘ − 1| ≤ 2|u|'),
    (lambda u: sp.log(1 + u), lambda u: 2 * u, '|ln(1 + u)| ≤ 2|u|'),
    (lambda u: 1 - sp.cos(u), lambda u: u**2 / 2, '1 − cos u ≤ u²/2'),
    (lambda u: sp.sqrt(1 + u) - 1, lambda u: u, '|√(1 + u) − 1| ≤ |u|'),
)
PROOFS = (_by_continuity, _by_cancelling, _by_inner_variable, _by_small_factors, _by_bound)


def _reach(gauge, origin):
    """For r² = a|x|ᵖ + b|y|ᑫ, the most that |x| and |y| can be; else None."""
    reach = {}
    for term in sp.Add.make_args(gauge):
        factor, power = term.as_coeff_Mul()
        base, exponent = power.as_base_exp()
        variable = base.args[0] if isinstance(base, sp.Abs) else base
        if variable not in origin or not (factor.is_positive and exponent.is_positive and power.is_nonnegative):
            return None
        reach[variable] = (r**2 / factor) ** (1 / exponent)
    return reach if len(reach) == 2 else None


def _bound(g, reach, origin):
    """A function of r that is at least |g| near the origin, or None."""
    if g in reach:
        return reach[g]
    if not g.has(*origin):
        return sp.Abs(g)
    if g.is_Add or g.is_Mul:
        parts = [_bound(part, reach, origin) for part in g.args]
        return None if None in parts else g.func(*parts)
    if g.is_Pow and g.exp.is_number and g.exp.is_positive:
        base = _bound(g.base, reach, origin)
        return None if base is None else base**g.exp
    if isinstance(g, (sp.Abs, sp.sin, sp.atan, sp.tanh)):  # each is at most |u|
        inner = _bound(g.args[0], reach, origin)
        if isinstance(g, sp.Abs) or inner is not None and _side(inner, r, sp.S.Zero, 1) == 0:
            return inner
    if isinstance(g, (sp.sin, sp.cos, sp.tanh, sp.atan)):
        return sp.pi / 2 if isinstance(g, sp.atan) else sp.S.One
    return abs(real_at(g, origin)) + 1 if not g.has(r) and is_continuous_at(g, origin) else None


def _follow_paths(g, x, y, written, reached, enough):
    """Fills `reached` with {limit: LaTeX of a path}, until it holds enough different limits or a path without one."""
    heights = [0, x, -x, 2 * x, x**2, x**3, x**4, x + x**2, -x + x**2, x + x**3, -x + x**3, x**2 + x**4, -x**2 + x**4]
    curves = [(y, sp.S(height), x) for height in heights]
    curves += [(x, sp.S(width), y) for width in (0, y**2, y**3, y**4)]
    for side in (1, -1):
        for variable, value, runner in sorted(curves, key=lambda curve: sp.count_ops(curve[1])):
            if any(sp.expand(u.xreplace({variable: value})) == 0 for u, relation in conditions(g) if relation != r'\ge'):
                continue
            found = _side(g.xreplace({variable: value}), runner, sp.S.Zero, side)
            if found is None or found is _UNKNOWN or any(_are_equal(found, known) for known in reached):
                continue
            reached[found] = rf'{written(variable)} = {written(value)},\ {written(runner)}\to 0^{"+" if side > 0 else "-"}'
            if len(reached) >= enough or found is sp.nan:
                return


def _are_equal(a, b):
    return a == b or a.is_finite and b.is_finite and abs(sp.N(a - b, 30)) < 1e-60


_UNKNOWN = object()


def _side(g, t, point, side):
    """The limit from one side: nan when there is none, None when g has no values there, `_UNKNOWN` when undecided."""
    if g.has(sp.nan, sp.zoo, sp.I):
        return None
    if g.is_rational_function(t):
        return sp.limit(sp.cancel(g), t, point, '+' if side > 0 else '-')
    try:
        value = side_limit(g, t, point, '+' if side > 0 else '-')
    except (Undecided, UserError):
        return _UNKNOWN
    return _UNKNOWN if value is not None and value.has(sp.Float) else value


def _families(g, x, y, written):
    m = sp.Symbol('m', positive=True)
    found = []
    for variable, value, runner in ((y, m * x, x), (x, sp.S.Zero, y), (y, m * x**2, x), (x, m * y**2, y)):
        reached = _generic_limit(g.xreplace({variable: value}), runner)
        found.append({
            'curve': f'{written(variable)} = {written(value)}' + (r',\ m > 0' if value.has(m) else ''),
            'limit': None if reached is None else L(reached),
            'depends': reached is not None and reached.has(m),
        })
    return found


def _polar(g, x, y):
    [theta] = symbols_of(['theta'])
    form = g.subs(x**2 + y**2, r**2).xreplace({x: r * sp.cos(theta), y: r * sp.sin(theta)})
    form = tidy(form)
    reached = _generic_limit(form, r)
    return {'expr': L(form), 'limit': None if reached is None else L(reached)}


def _generic_limit(g, t):
    """As t → 0⁺, for all but special values of the other letter. It is shown, but no verdict rests on it."""
    if not is_elementary(g):
        return None
    try:
        value = within(0.6, lambda: sp.factor(sp.limit(g, t, 0, '+')))
        if value is not None and value.has(sp.sin, sp.cos):
            value = within(0.6, lambda: sp.simplify(value), value)
    except (NotImplementedError, TypeError, ValueError, sp.PoleError):
        return None
    is_unfit = value is None or value.has(sp.Limit, sp.AccumBounds, sp.nan, sp.zoo, sp.I)
    return None if is_unfit or value.has(sp.oo, -sp.oo) and value.free_symbols else value
