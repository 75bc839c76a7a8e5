"""Definite integrals: Barrow's rule, and limits where the interval or the function has no end."""

import math

import mpmath
import sympy as sp
from sympy import S, oo

from tv_board import equal, rows
from tv_core import UserError, parse, result, spoken, step, steps_ending_in, sym, to_latex as L, to_text, value_at
from tv_corners import stretches, without_square_roots
from tv_forms import shortest_number
from tv_improper import adaptive_quad, quad, singular_points
from tv_integral_moves import integral
from tv_integral_table import slope_of
from tv_names import power

MOST_STEPS = 8
_ANY = 'Basta una cualquiera, sin C: al restar se iría.'


def definite(f, x, a, b, question, antiderivative):
    """The answer for ∫ₐᵇ f dx. `antiderivative(f, x, constant)` gives a primitive and its steps."""
    if a == b:
        return result(
            S.Zero, inputLatex=question, steps=[step('Intervalo sin longitud', equal(integral(f, x, a, b), '0'))]
        )
    if _leaves_the_reals(f, x, a, b):
        raise UserError(f'La función no toma valores reales en todo el intervalo [{spoken(a)}, {spoken(b)}].')
    if a.is_extended_real and b.is_extended_real and not a.free_symbols and not b.free_symbols and a < b:
        pieces = stretches(f, x, a, b)
        if pieces:
            return _by_stretches(f, x, a, b, pieces, question, antiderivative)
        if (a.is_infinite or b.is_infinite) and any(
            slope_of(part.args[0], x) for part in f.atoms(sp.tan, sp.cot, sp.sec, sp.csc)
        ):
            return _diverges(f, x, a, b, [], question)
        flat = _does_not_vanish(f, x, a, b)
        if flat is not None:
            told = [step('El integrando no tiende a 0', flat, 'El área que se va sumando no se agota nunca.')]
            return _diverges(f, x, a, b, told, question)
    plain = without_square_roots(f, x)
    if plain != f and a.is_comparable and b.is_comparable:
        answer = definite(plain, x, a, b, question, antiderivative)
        if not answer['text'].startswith('Integral'):
            why = 'Lo de dentro es un cuadrado, y √(u²) = |u|.'
            told = step('Quitar la raíz del cuadrado', equal(L(f), L(plain)), why)
            return {**answer, 'steps': [told, *answer['steps']]}
    ends = singularities(f, x, a, b)
    try:
        F, steps = antiderivative(f, x, False)
    except UserError:
        return _without_primitive(f, x, a, b, question)
    if a.is_infinite or b.is_infinite or ends:
        return _improper(f, x, a, b, ends, F, question)
    value = shortest_number(at(F, x, b) - at(F, x, a))
    if _numeric_doubt(f, x, a, b, value):
        return _around_a_jump(f, x, a, b, question, F)
    told = _primitive_steps(F, x, steps)
    ordered = a.is_comparable and b.is_comparable
    sides = [integral(f, x, a, b), f'F({L(b)}) - F({L(a)})', L(value)]
    told.append(
        step(
            'Regla de Barrow',
            equal(*sides),
            f'Se puede aplicar porque el integrando es continuo en [{spoken(sp.Min(a, b)) if ordered else spoken(a)}, {spoken(sp.Max(a, b)) if ordered else spoken(b)}].',
        )
    )
    return result(value, steps=steps_ending_in(told, L(value)), inputLatex=question)


def _leaves_the_reals(f, x, a, b):
    if f.has(S.ImaginaryUnit) or f.free_symbols != {x} or a.free_symbols or b.free_symbols:
        return False
    start = float(a) if a.is_finite else min(-50.0, float(b) - 50 if b.is_finite else 0)
    end = float(b) if b.is_finite else max(50.0, start + 50)
    return any(isinstance(value_at(f, {x: start + (end - start) * (i + 0.39) / 41}), complex) for i in range(41))


def _does_not_vanish(f, x, a, b):
    """The limit at an infinite end as LaTeX when it is not 0: the integral cannot converge then."""
    for end in (a, b):
        if end.is_infinite:
            try:
                limit = sp.limit(f, x, end)
            except Exception:
                continue
            if isinstance(limit, sp.AccumBounds):
                if limit.min > 0 or limit.max < 0:
                    return rf'{L(limit.min)} \le {L(f)} \le {L(limit.max)}'
            elif not limit.has(sp.Limit, S.NaN) and limit.is_zero is False:
                return equal(rf'\lim_{{{L(x)} \to {L(end)}}} {L(f)}', L(limit))
    return None


def _by_stretches(f, x, a, b, pieces, question, antiderivative):
    """|x|, max or the whole part: a plain function on each stretch."""
    parts, total, told = [], S.Zero, []
    for start, end, plain in pieces:
        answer = definite(plain, x, start, end, question, antiderivative)
        if answer['text'] == 'diverge':
            return _diverges(f, x, a, b, [], question)
        value = parse(answer['text']) if not answer['text'].startswith('Integral') else None
        if value is None:
            return _by_numbers(f, x, a, b, question)
        parts.append(integral(plain, x, start, end))
        total += value
    total = shortest_number(total)
    if len(pieces) > 1:
        if len(parts) > 4:
            parts = [*parts[:2], r'\cdots', parts[-1]]
        told.append(
            step(
                'Partir donde cambia',
                equal(integral(f, x, a, b), ' + '.join(parts)),
                'En cada tramo la función se escribe de una sola manera.',
            )
        )
    else:
        told.append(
            step(
                'Escribir sin barras' if f.has(sp.Abs) else 'Escribir en el intervalo',
                equal(integral(f, x, a, b), parts[0]),
                'En todo el intervalo se escribe de una sola manera.',
            )
        )
    told.append(step('Regla de Barrow', equal('', L(total)), 'Se aplica en cada tramo.' if len(pieces) > 1 else None))
    return result(total, steps=told, inputLatex=question)


def at(expression, x, point):
    """The value at a point in the real reading: ∛(−8) is −2."""
    if not expression.has(x):
        return expression
    if expression == x:
        return point
    arguments = [at(part, x, point) for part in expression.args]
    if expression.is_Pow and expression.exp.is_Rational and expression.exp.q % 2 and expression.exp.q > 1:
        return power(*arguments)
    return expression.func(*arguments)


def singularities(f, x, a, b):
    """Where f has no finite value on [a, b], ends included."""
    if not _can_break(f, x):
        return []
    inside = [point for point in singular_points(f, x, a, b) if point.is_comparable]
    found = [end for end in (a, b) if end.is_finite and not end.free_symbols and _breaks_at(f, x, end)]
    return sorted(set(found) | {point for point in inside if _breaks_at(f, x, point)}, key=float)


def _can_break(f, x):
    for part in sp.preorder_traversal(f):
        if part.is_Pow and part.base.has(x) and part.exp.is_negative:
            return True
        if isinstance(
            part, (sp.log, sp.tan, sp.cot, sp.sec, sp.csc, sp.Piecewise, sp.gamma, sp.coth, sp.csch)
        ) and part.has(x):
            return True
    return False


def _breaks_at(f, x, point):
    try:
        return not f.subs(x, point).is_finite or f.subs(x, point).has(S.NaN, S.ComplexInfinity)
    except Exception:
        return True


def _primitive_steps(F, x, steps):
    formula = equal(f'F({L(x)})', L(F))
    if len(steps) < 2 or len(steps) > MOST_STEPS - 1:
        return [step('Hallar una primitiva', formula, _ANY)]
    return (
        steps[:-1] + [step('Hallar una primitiva', formula, _ANY)]
        if steps_ending_in(steps, L(F))
        else [step('Hallar una primitiva', formula, _ANY)]
    )


def _numeric_doubt(f, x, a, b, value):
    """Whether a numerical integration clearly contradicts a value: then the primitive jumps inside the interval."""
    if value.free_symbols or a.free_symbols or b.free_symbols:
        return False
    exact = value_at(value, {})
    if exact is None:
        return True
    for panels, tolerance in ((12, 1e-5), (300, 1e-3)):  # a cusp needs more panels
        rough = _gauss(f, x, float(a), float(b), panels)
        if rough is not None and abs(rough - exact) <= tolerance * max(1, abs(exact)):
            return False
    return True


_NODES = (0.1488743389816312, 0.4333953941292472, 0.6794095682990244, 0.8650633666889845, 0.9739065285171717)
_WEIGHTS = (0.2955242247147529, 0.2692667193099963, 0.2190863625159820, 0.1494513491505806, 0.0666713443086881)


def _gauss(f, x, a, b, panels):
    total, half = 0.0, (b - a) / panels / 2
    for panel in range(panels):
        middle = a + (2 * panel + 1) * half
        for node, weight in zip(_NODES, _WEIGHTS):
            for point in (middle - node * half, middle + node * half):
                value = value_at(f, {x: point})
                if value is None or isinstance(value, complex):
                    return None
                total += weight * value
    return total * half


def _around_a_jump(f, x, a, b, question, F):
    """The primitive is not continuous on the whole interval, or the function is not real there."""
    middle = float(a) + 0.37 * float(b - a)
    if isinstance(value_at(f, {x: middle}), complex):
        raise UserError(f'La función no toma valores reales en todo el intervalo [{spoken(a)}, {spoken(b)}].')
    jumps = sorted((point for part in F.atoms(sp.tan) for point in _poles(part.args[0], x, a, b)), key=float)
    if not jumps:
        return _by_numbers(f, x, a, b, question)
    cuts = [a, *jumps, b]
    value = shortest_number(
        sum(sp.limit(F, x, end, '-') - sp.limit(F, x, start, '+') for start, end in zip(cuts, cuts[1:]))
    )
    if _numeric_doubt(f, x, a, b, value):
        return _by_numbers(f, x, a, b, question)
    told = [
        step(
            'Hallar una primitiva',
            equal(f'F({L(x)})', L(F)),
            f'Tiene un salto en {spoken(jumps[0])}: Barrow no sirve de extremo a extremo.',
        ),
        step(
            'Partir en los saltos',
            (
                equal(integral(f, x, a, b), ' + '.join(integral(f, x, *piece) for piece in zip(cuts, cuts[1:])))
                if len(cuts) < 5
                else integral(f, x, a, b)
            ),
            'En cada tramo se aplica Barrow, con límites en los extremos.',
        ),
        step('Sumar los tramos', equal('', L(value))),
    ]
    return result(value, steps=told, inputLatex=question)


def _poles(u, x, a, b):
    """Where tan u has no value between a and b, for a first-degree u."""
    slope = slope_of(u, x)
    if slope is None:
        return []
    first, last = sorted((float(u.subs(x, end)) for end in (a, b)))
    turns = range(int(first // math.pi) - 1, int(last // math.pi) + 2)
    points = [(sp.pi / 2 + k * sp.pi - u.subs(x, 0)) / slope for k in turns]
    return [point for point in points if a < point < b]


def _without_primitive(f, x, a, b, question):
    value = sp.integrate(f, (x, a, b))
    if value.has(sp.Integral) or value.has(S.NaN):
        return _by_numbers(f, x, a, b, question)
    value = shortest_number(value)
    if value.is_infinite:
        return _diverges(f, x, a, b, [], question)
    if value.has(sp.meijerg, sp.hyper):  # no form that anybody at school could read
        try:
            return _by_numbers(f, x, a, b, question)
        except UserError:
            pass
    if a.is_finite and b.is_finite and not singularities(f, x, a, b) and _numeric_doubt(f, x, a, b, value):
        return _by_numbers(f, x, a, b, question)
    told = [
        step(
            'Sin método de clase',
            equal(integral(f, x, a, b), L(value)),
            'No hay primitiva elemental. El valor se obtuvo con un algoritmo general.',
        )
    ]
    return result(value, steps=told, inputLatex=question)


def _by_numbers(f, x, a, b, question):
    found = adaptive_quad(*_on_finite_interval(lambda point: value_at(f, {x: point}), a, b))
    value = quad(f, x, a, b) if found is None else to_text(sp.Float(found))
    if value is None or found is None and not _confirmed(f, x, a, b, value):
        raise UserError('No pude calcular esta integral.')
    whole = sp.Integral(f, (x, a, b))
    return result(
        whole,
        latex=integral(f, x, a, b),
        numeric=value,
        inputLatex=question,
        warnings=[f'Sin forma cerrada; valor numérico ≈ {value}.'],
    )


def _on_finite_interval(height, a, b):
    """The same integral between two numbers: x = a + t/(1 − t) brings infinity to t = 1."""
    if a.is_finite and b.is_finite:
        return height, a, b

    def moved(t):
        if a.is_infinite and b.is_infinite:
            place, stretch = t / (1 - t * t), (1 + t * t) / (1 - t * t) ** 2
        else:
            away, stretch = t / (1 - t), 1 / (1 - t) ** 2
            place = float(a) + away if a.is_finite else float(b) - away
        value = height(place)
        return value if value is None else value * stretch

    return moved, -S.One if a.is_infinite and b.is_infinite else S.Zero, S.One


def _confirmed(f, x, a, b, value):
    """Whether a second numerical integration, with its error under control, gives the same."""
    if f.free_symbols != {x} or a.free_symbols or b.free_symbols:
        return True

    def height(point):
        found = value_at(f, {x: float(point)})
        return 0 if found is None else found

    ends = [mpmath.mpf(float(end)) if end.is_finite else mpmath.inf * int(sp.sign(end)) for end in (a, b)]
    again, error = mpmath.quad(height, ends, error=True)
    found = value_at(parse(value), {})
    return found is not None and error < 1e-6 * max(1, abs(again)) and abs(found - again) < 1e-5 * max(1, abs(again))


def _diverges(f, x, a, b, told, question):
    latex = r'\text{diverge}'
    whole = rf'{integral(f, x, a, b)}\ {latex}'
    if not told or not told[-1]['latex'].endswith(latex):
        told = [*told, step('Conclusión', whole, 'La integral no tiene un valor finito.')]
    return result(
        S.NaN,
        text='diverge',
        latex=latex,
        numeric=False,
        steps=told,
        warnings=['La integral diverge.'],
        inputLatex=question,
    )


def _improper(f, x, a, b, ends, F, question):
    inside = [point for point in ends if point not in (a, b)]
    cuts = [a, *inside, b]
    if a.is_infinite and b.is_infinite and not inside:
        cuts = [a, S.Zero, b]
    if b.is_comparable and a.is_comparable and a > b:
        cuts = [a, *reversed(inside), b]
    pieces = list(zip(cuts, cuts[1:]))
    told = []
    if inside:
        point = inside[0]
        told.append(
            step(
                'Buscar asíntotas',
                _blow_up(f, x, point),
                f'El {spoken(point)} está dentro de [{spoken(a)}, {spoken(b)}]: Barrow no puede saltarlo.',
            )
        )
    if len(pieces) > 1:
        where = L(cuts[1]) if len(pieces) == 2 else ''
        told.append(
            step(
                f'Partir en {spoken(cuts[1])}' if where else 'Partir el intervalo',
                equal(integral(f, x, a, b), ' + '.join(integral(f, x, *piece) for piece in pieces)),
                'La integral existe solo si existen todas las partes.',
            )
        )
    total = S.Zero
    for number, (start, end) in enumerate(pieces, 1):
        value, steps = _piece(f, x, start, end, F, ends, brief=len(pieces) > 1)
        for line in steps:
            if len(pieces) > 1:
                line['title'] = f'Estudiar la {_ORDINALS[min(number, 5) - 1]} parte'
        told += steps
        if value is None:
            return _without_primitive(f, x, a, b, question)
        if value.is_infinite or value.has(S.NaN, sp.AccumBounds):
            if len(pieces) > 1:
                told.append(
                    step(
                        'Conclusión',
                        rf'{integral(f, x, a, b)}\ \text{{diverge}}',
                        'Basta con que una de las partes no sea finita.',
                    )
                )
            return _diverges(f, x, a, b, told, question)
        total += value
    total = shortest_number(total)
    if len(pieces) > 1:
        told.append(
            step('Sumar las partes', equal(integral(f, x, a, b), L(total)), 'Todas son finitas: la integral converge.')
        )
    return result(total, steps=steps_ending_in(told, L(total)), inputLatex=question)


_ORDINALS = ('primera', 'segunda', 'tercera', 'cuarta', 'última')


def _piece(f, x, a, b, F, ends, brief):
    """One stretch whose trouble is at its ends only: its value by limits, and the steps."""
    moving = sym('b' if x.name != 'b' else 'c') if b.is_infinite or b in ends else sym('a' if x.name != 'a' else 'c')
    at_top = b.is_infinite or b in ends
    both = at_top and (a.is_infinite or a in ends)
    top, bottom = _end_value(F, x, b, '-', at_top), _end_value(F, x, a, '+', a.is_infinite or a in ends)
    if top is None or bottom is None:
        return None, []
    value = top - bottom
    if value.has(S.NaN) or isinstance(value, sp.AccumBounds) or top.has(sp.AccumBounds) or bottom.has(sp.AccumBounds):
        return S.NaN, [step('Calcular el límite', rf'{integral(f, x, a, b)}\ \text{{diverge}}', 'El límite no existe.')]
    value = shortest_number(value)
    if both:
        return value, [
            step(
                'Calcular los límites',
                equal(integral(f, x, a, b), L(value)),
                'Los dos extremos se alcanzan como límites.',
            )
        ]
    target = L(b) if b.is_infinite else f'{L(b)}^-' if at_top else L(a) if a.is_infinite else f'{L(a)}^+'
    sign = rf'\lim_{{{moving} \to {target}}}'
    part = integral(f, x, a, moving) if at_top else integral(f, x, moving, b)
    inner = (F.subs(x, moving) - bottom) if at_top else (top - F.subs(x, moving))
    written = L(inner)
    written = rf'\left({written}\right)' if inner.is_Add or written.startswith('-') else written
    if brief:
        return value, [step('', equal(integral(f, x, a, b), f'{sign} {written}', L(value)))]
    end = b if at_top else a
    why = (
        f'∞ no es un número: se integra hasta {moving} y luego se hace crecer {moving}.'
        if end is oo
        else (
            '−∞ no es un número: se integra desde un número y luego se aleja.'
            if end.is_infinite
            else f'En {spoken(end)} la función no tiene valor finito: se llega hasta él como límite.'
        )
    )
    finite = value.is_finite
    steps = [
        step('Escribir como límite', equal(integral(f, x, a, b), f'{sign} {part}'), why),
        step(
            'Regla de Barrow',
            equal('', f'{sign} {written}'),
            f'Una primitiva es {spoken(F)}.' if len(spoken(F)) < 60 else None,
        ),
        step(
            'Calcular el límite',
            equal('', L(value)),
            'El límite es finito: la integral converge.' if finite else 'El límite no es finito: la integral diverge.',
        ),
    ]
    return value, steps


def _end_value(F, x, end, side, open_end):
    if not open_end:
        return at(F, x, end)
    if end.is_infinite and F.has(sp.tan, sp.cot):  # such primitives jump for ever
        return None
    try:
        found = sp.limit(F, x, end, side if end.is_finite else '-' if end is oo else '+')
    except Exception:
        return None
    return None if found.has(sp.Limit) else found


def _blow_up(f, x, point):
    try:
        left, right = sp.limit(f, x, point, '-'), sp.limit(f, x, point, '+')
    except Exception:
        return rf'{L(x)} \ne {L(point)}'
    if left == right:
        return equal(rf'\lim_{{{L(x)} \to {L(point)}}} {L(f)}', L(right))
    return rows(
        equal(rf'\lim_{{{L(x)} \to {L(point)}^-}} {L(f)}', L(left)),
        equal(rf'\lim_{{{L(x)} \to {L(point)}^+}} {L(f)}', L(right)),
    )
