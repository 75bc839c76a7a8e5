"""The limit of f(x, y) at a point. Two paths that differ refute it; only a proof, never agreeing paths, says that it exists."""

import re
from dataclasses import dataclass

import sympy as sp

from tv_board import rows
from tv_core import UserError, step, to_latex as L
from tv_field_forms import tidy
from tv_multi_base import conditions, is_continuous_at, is_elementary, read, real_at, symbols_of
from tv_patience import within
from tv_side_limits import Undecided, side_limit

r = sp.Symbol('r', positive=True)
PUT_IN = 'Sustituir'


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
        return Proof(value, PUT_IN, f'f(x_0, y_0) = {L(value)}', 'f es continua en el punto: basta sustituir.')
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


def _by_vanishing_factor(g, origin, written):
    """A factor that tends to 0, times something that stays bounded."""
    x, y = origin
    factors = sp.Mul.make_args(sp.factor_terms(g))
    if len(factors) < 2 or not is_elementary(g):
        return None
    for small in factors:
        if not small.has(*origin) or not is_continuous_at(small, origin) or real_at(small, origin) != 0:
            continue
        rest = sp.Mul(*(factor for factor in factors if factor is not small))
        for gauge in dict.fromkeys([x**2 + y**2, *(u for u, _ in conditions(rest))]):
            reach = _reach(gauge, origin)
            bound = _bound(rest.subs(gauge, r**2), reach, origin) if reach else None
            if bound is not None and bound.is_number and bound.is_finite:
                latex = rows(rf'{written(small)}\to 0', rf'\left|{written(rest)}\right| \le {L(bound)}')
                return Proof(sp.S.Zero, 'Cero por acotado', latex, 'Un factor tiende a 0 y el otro está acotado cerca del punto.')
    return None


def _by_terms(g, origin, written):
    """A sum whose terms have limits."""
    form = _with_split_logarithms(g, origin)
    terms = sp.Add.make_args(form)
    found = [next(filter(None, (way(term, origin, written) for way in PROOFS[:-1])), None) for term in terms if len(terms) > 1]
    if not found or None in found or not all(proof.value.is_finite for proof in found):
        return None
    told = [] if form == g else [f'f = {written(form)}']
    latex = rows(*told, *(rf'{written(term)}\to {L(proof.value)}' for term, proof in zip(terms, found)))
    whys = dict.fromkeys(proof.why for proof in found if proof.title != PUT_IN)
    return Proof(sp.Add(*(proof.value for proof in found)), 'Sumar los límites', latex, ' '.join(['Cada sumando tiene límite.', *whys][:2]))


def _with_split_logarithms(g, origin):
    """Multiplied out, with ln|u| + ln|v| for ln(uv) where v is continuous at the point, and not 0 there."""

    def split(argument):
        steady = sp.Mul(*(part for part in sp.Mul.make_args(argument) if is_continuous_at(part, origin) and real_at(part, origin) != 0))
        rest, sign = argument / steady, sp.sign(real_at(steady, origin))
        return sp.log(argument) if rest == 1 or steady == 1 else sp.log(sign * rest) + sp.log(sign * steady)

    apart = g.replace(sp.log, split)
    return g if apart == g else sp.expand_mul(apart)


def _by_notable_limits(g, origin, written):
    """sen(xy)/x is y·sen(xy)/(xy): what vanishes like its argument gives way to it, and the rest is continuous."""
    if not is_elementary(g):
        return None
    for form in dict.fromkeys([g, sp.expand_mul(g, deep=False)]):
        plain, told, reasons = [], [], []
        for term in sp.Add.make_args(form):
            short, ratios = sp.S.One, []
            for factor in sp.Mul.make_args(term):
                base, times = factor.as_base_exp()
                alike, reason = times.is_Integer and _alike(base, origin) or (base, '')
                short *= alike**times
                if reason:
                    reasons.append(reason)
                    quotient = rf'\frac{{{written(base)}}}{{{written(alike)}}}'
                    ratios.append(quotient if times == 1 else rf'\left({quotient}\right)^{{{times}}}')
            plain.append(sp.factor(short))
            before = written(plain[-1])
            is_sum = plain[-1].is_Add and re.search(' [+-] ', before)
            beside = [rf'\left({before}\right)' if is_sum and ratios else before] if before != '1' or not ratios else []
            told.append(r' \cdot '.join([*beside, *ratios]))
        if reasons and all(is_continuous_at(short, origin) for short in plain):
            latex = rows(f'f = {" + ".join(told)}', *dict.fromkeys(reasons))
            why = 'Cada cociente es un límite notable y tiende a 1. Lo demás es una función continua.'
            return Proof(real_at(sp.Add(*plain), origin), 'Límite notable', latex, why)
    return None


def _alike(base, origin):
    """What a factor that vanishes at the point can be exchanged for, with the limit that says so; else None."""
    u = sp.Wild('u')
    for shape, bound, limit_latex in _VANISHING:
        for sign in (1, -1):
            found = (sign * base).match(shape(u))
            inner = found and found[u]
            if inner is not None and inner.has(*origin) and is_continuous_at(inner, origin) and real_at(inner, origin) == 0:
                return sign * bound(inner), rf'{limit_latex}\to 1\ \text{{si }}t\to 0'
    return None


_VANISHING = (
    (sp.sin, lambda u: u, r'\frac{\sin t}{t}'),
    (sp.tan, lambda u: u, r'\frac{\tan t}{t}'),
    (sp.asin, lambda u: u, r'\frac{\arcsin t}{t}'),
    (sp.atan, lambda u: u, r'\frac{\arctan t}{t}'),
    (lambda u: sp.exp(u) - 1, lambda u: u, r'\frac{e^t - 1}{t}'),
    (lambda u: sp.log(1 + u), lambda u: u, r'\frac{\ln(1 + t)}{t}'),
    (lambda u: 1 - sp.cos(u), lambda u: u**2 / 2, r'\frac{1 - \cos t}{t^2/2}'),
    (lambda u: sp.sqrt(1 + u) - 1, lambda u: u / 2, r'\frac{\sqrt{1 + t} - 1}{t/2}'),
)
PROOFS = (_by_continuity, _by_cancelling, _by_inner_variable, _by_notable_limits, _by_bound, _by_vanishing_factor, _by_terms)


def _reach(gauge, origin):
    """For r² = a|x|ᵖ + b|y|ᑫ or ax² + bxy + cy², the most that |x| and |y| can be; else None."""
    x, y = origin
    a, b, c = (sp.expand(gauge).coeff(x, i).coeff(y, 2 - i) for i in (2, 1, 0))
    room = 4 * a * c - b**2
    if b != 0 and room.is_positive and a.is_positive and sp.expand(gauge - a * x**2 - b * x * y - c * y**2) == 0:
        return {x: r * sp.sqrt(4 * c / room), y: r * sp.sqrt(4 * a / room)}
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
