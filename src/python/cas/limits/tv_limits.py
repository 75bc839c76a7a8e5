"""Limits: reading the question, finding a value that numbers confirm, and answering."""

from sympy import AccumBounds, Integral, S, fraction, nan, together

from tv_board import equal
from tv_by_derivatives import LHOPITAL
from tv_core import UserError, current, parse, result, spoken, step, to_latex as L, typed_latex, value_at, variable_of
from tv_improper import SIDES, oscillates
from tv_limit_evidence import checked_limit, narrowed
from tv_limit_letters import limit_by_cases
from tv_limit_steps import Typed, written
from tv_limit_values import Open, Way, tends
from tv_reading import with_integrals_held
from tv_values import exact_at
from tv_whole_limits import takes_turns, whole_limit


def op_limit(request):
    """The limit of `expr` as `var` tends to `point`, from the side `dir` or from both."""
    f, way, shown = with_integrals_held(variable_of(request), lambda: read_limit(request))
    if not f.has(Integral):
        return answer(f, way, shown)
    return _by_lhopital(f, way, shown) or answer(*read_limit(request))


def read_limit(request):
    """The expression, the way and the LaTeX of the limit as it was typed."""
    text = request.get('expr') or ''
    names = {str(variable): variable for variable in [variable_of(request)] if request.get('var')}
    f = parse(text, names)
    if not hasattr(f, 'is_Add') or f.is_Relational or getattr(f, 'is_Matrix', False):
        raise UserError('Escribe una función, como (x^2-4)/(x-2).')
    x = variable_of(request, f)
    a = parse(request.get('point') or '0')
    if not request.get('point'):
        current.warnings.append(f'Falta a qué tiende {x}: se ha tomado 0.')
    if not a.is_extended_real and not a.free_symbols or a.has(x):
        raise UserError('El punto debe ser un número real, ∞ o −∞.')
    side = SIDES.get((request.get('dir') or '').strip())
    if side is None:
        raise UserError('El lado debe ser «+» (derecha), «-» (izquierda) o «+-» (los dos).')
    way = Way(x, a, side)
    return f, way, Typed(typed_latex(text, names), parse(text, evaluate=False))


def read_function(request):
    """The text, the expression and the variable of a function of one letter."""
    text = request.get('expr') or ''
    f = parse(text)
    if not hasattr(f, 'is_Add') or f.is_Relational or getattr(f, 'is_Matrix', False):
        raise UserError('Escribe una función, como (x^2+1)/(x-1).')
    x = variable_of(request, f)
    if f.free_symbols - {x}:
        raise UserError(f'La función solo puede depender de {x}.')
    return text, f, x


def limit_of(f, way):
    """The limit alone: a value, nan when there is none, None when f has no values there or it cannot be found."""
    real, _ = narrowed(f, way)
    return None if real is None else checked_limit(f, real)[0]


def answer(f, way, shown):
    """The answer record of a limit."""
    asked = way.lim(shown.latex, shown.in_brackets)
    if f.free_symbols - {way.x} or way.a.free_symbols:
        return limit_by_cases(f, way, asked)
    real, warnings = narrowed(shown.parts, way)  # √x·√x is more than x
    if real is None:
        where = {'-': 'a la izquierda', '+': 'a la derecha'}.get(way.side, 'cerca') if way.a.is_finite else 'cerca'
        raise UserError(f'La función no está definida {where} de {way.x} = {spoken(way.a)}.')
    value, steps = (whole_limit if takes_turns(f, way.x) and not way.a.is_finite else checked_limit)(f, real, shown)
    if value is None:
        raise UserError('No sé calcular este límite.')
    return _record(f, real, value, asked, steps, warnings)


def _by_lhopital(f, way, shown):
    """A quotient 0/0 with integrals whose limits meet: deriving takes them away. None when it is no such thing."""
    x, steps = way.x, []
    if not way.a.is_finite or (f.free_symbols | way.a.free_symbols) - {x}:
        return None
    for part in f.atoms(Integral):
        t, *ends = part.limits[0]
        low, high = (exact_at(end, {x: way.a}) for end in ends)
        if low != high or value_at(part.function, {t: value_at(low, {})}) is None:
            return None
    while f.has(Integral):
        sides = fraction(together(f))
        at_goal = [side.xreplace(dict.fromkeys(side.atoms(Integral), S.Zero)) for side in sides]
        if len(steps) == 3 or any(exact_at(side, {x: way.a}) != 0 for side in at_goal):
            return None
        before, f = f, sides[0].diff(x) / sides[1].diff(x)
        why = 'Es 0/0. La integral se deriva con el teorema fundamental del cálculo.'
        steps.append(step(LHOPITAL, equal(way.lim(L(before), before.is_Add), way.lim(L(f), f.is_Add)), why))
    real, warnings = narrowed(f, way)
    value, rest = checked_limit(f, real, written(f)) if real else (None, [])
    if value is None or value is nan:  # then the rule says nothing
        return None
    return _record(f, real, value, way.lim(shown.latex, shown.in_brackets), [*steps, *rest], warnings)


def _record(f, way, value, shown, steps, warnings):
    if value is nan:
        reply = _swings(f, way, shown) or result(
            nan,
            text='undefined',
            latex=r'\text{no existe}',
            numeric=False,
            inputLatex=shown,
            warnings=['Los límites laterales son distintos.'] if _sides_differ(f, way) else [],
        )
        return {**reply, 'steps': steps, 'warnings': [*warnings, *reply['warnings']]}
    fields = {'numeric': False} if value.is_infinite else {}
    return result(value, inputLatex=shown, steps=steps, warnings=warnings, **fields)


def _sides_differ(f, way):
    return way.side == '+-' and all(limit_of(f, way.only(side)) is not nan for side in way.sides)


def _swings(f, way, shown):
    """The answer for a function that swings between two values, or None."""
    try:
        value = tends(f, way)
    except Open:
        return None
    return oscillates(value, shown) if isinstance(value, AccumBounds) and value.min.is_finite else None
