"""The study of a sequence, given by its general term or by a recurrence."""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_calc_lab_base import expr_of, only_var
from tv_core import UserError, decimal, result, simplest, step, sym, value_at
from tv_core import to_latex as L
from tv_patience import within
from tv_recur import op_discrete
from tv_limit_values import Way, is_known, reading_at
from tv_recurrences import read_recurrence
from tv_values import has_value
from tv_whole_limits import whole_limit

# How many terms are looked at where no proof is at hand.
TRIED = 200
SHOWN = 6
# Where a few neighbouring terms are looked at besides: n/(n + 5000) has hardly set out at 200.
FAR = (10**3, 10**4, 10**5, 10**20, 10**40)
LIMIT = r'\lim_{n \to \infty} a_n'


def op_sequence(request):
    """First terms, monotony, bounds and limit of aₙ, with n from 1."""
    term = expr_of(request, 'expr', 'el término general aₙ')
    letters = term.free_symbols
    n = next(iter(letters)) if len(letters) == 1 else sym('n')
    only_var(term, n, 'El término general')
    k = sp.Symbol('n', integer=True, positive=True)
    term = term.subs(n, k)
    values, far = _near_terms(term, k), within(1, lambda: _far_terms(term, k), [])
    limit = _limit(term, k)
    steps = [_first_terms(term, k), _monotony(term, k, values, far), _bounds(term, k, values, far, limit)]
    fields = {'steps': steps, 'inputLatex': f'a_n = {L(term)}'}
    if limit is None:
        warnings = ['No pude decidir si la sucesión tiene límite.']
        latex = rf'{LIMIT}\ \text{{sin decidir}}'
        return result(S.NaN, text='sin decidir', latex=latex, numeric=False, warnings=warnings, **fields)
    if limit is S.NaN:
        latex = rf'{LIMIT}\ \text{{no existe}}'
        steps.append(step('Límite', latex, 'Los términos no se acercan a un único valor: la sucesión diverge.'))
        return result(limit, text='no existe', latex=latex, numeric=False, **fields)
    why = {
        sp.oo: 'Los términos crecen sin límite: la sucesión diverge.',
        -sp.oo: 'Los términos bajan sin límite: la sucesión diverge.',
    }.get(limit, 'Es un número: la sucesión converge.')
    steps.append(step('Límite', f'{LIMIT} = {L(limit)}', why))
    return result(limit, latex=steps[-1]['latex'], **fields)


def op_recurrence(request):
    """The first terms and the general term of the linear recurrence `expr` that starts with `ics`."""
    answer = op_discrete({**request, 'sub': 'recurrence'})
    problem = read_recurrence(str(request.get('expr')), str(request.get('ics') or ''))
    if problem.given and (terms := problem.terms(SHOWN)):
        pairs = [f'{problem.name}_{{{at}}} = {L(value)}' for at, value in terms]
        shown = rows(r',\quad '.join(pairs[:3]), r',\quad '.join(pairs[3:]))
        answer['steps'].insert(0, step('Primeros términos', shown, 'Cada uno sale de los anteriores.'))
    return answer


def _near_terms(term, k):
    """The first terms, as far as doubles hold them."""
    values = []
    for i in range(1, TRIED + 1):
        value = value_at(term, {k: float(i)})
        if value is None and i > SHOWN and has_value(term.subs(k, sp.Float(i))):
            break
        if isinstance(value, complex):  # rounding alone makes (−1)^3136 one
            value = value_at(term.subs(k, i), {})
        if value is None or isinstance(value, complex):
            raise UserError(f'El término general no tiene un valor real para n = {i}.')
        values.append(value)
    # Where doubles end, 3ⁿ/n! is 0 as well: no term is.
    if values[-2:] == [0, 0] and term.subs(k, len(values)).is_zero is False:
        while values[-1] == 0:
            values.pop()
    return values


def _far_terms(term, k):
    """Some neighbouring terms with their errors at each of the far places; none where too much cancels to tell."""
    far = [[reading_at(term, k, S(place + i), 12) for i in range(SHOWN)] for place in FAR]
    return [group for group in far if all(map(is_known, group))]


def _first_terms(term, k):
    exact = [simplest(term.subs(k, i)) for i in range(1, SHOWN + 1)]
    shown = [L(value) if len(L(value)) < 24 else decimal(value.evalf(), 5) for value in exact]
    half = SHOWN // 2
    pairs = [equal(f'a_{{{i}}}', value) for i, value in enumerate(shown, 1)]
    return step(
        'Primeros términos',
        rows(r',\quad '.join(pairs[:half]), r',\quad '.join(pairs[half:])),
        'Dan una idea de cómo se comporta; no demuestran nada.',
    )


def _monotony(term, k, values, far):
    change = simplest(term.subs(k, k + 1) - term)
    signs = [_sign_of(change, k, i, a, b) for i, (a, b) in enumerate(zip(values, values[1:]), 1)]
    if not any(signs):
        return step('Constante', 'a_{n+1} = a_n', 'Todos los términos son iguales.')
    formula = equal('a_{n+1} - a_n', L(change)) if len(L(change)) < 90 else None
    for sign, name, strict, weak in ((1, 'creciente', '>', r'\ge'), (-1, 'decreciente', '<', r'\le')):
        if -sign in signs[-20:] or sign not in signs:
            continue
        if any(sign * (b - a) < -more - less for group in far for (a, less), (b, more) in zip(group, group[1:])):
            last = f'a_{{{len(values)}}} {strict} a_{{{len(values) - 1}}}'
            return step('No es monótona', last, 'Mucho más adelante cambia de sentido.')
        start = max((i + 2 for i, found in enumerate(signs) if found == -sign), default=1)
        relation = weak if 0 in signs[start - 1 :] else strict
        why = (
            'La diferencia de términos seguidos tiene siempre ese signo.'
            if _proved(change, k, start, sign)
            else f'Comprobado en los {len(values)} primeros términos.'
        )
        if start == 1:
            return step(
                f'Es {name}',
                f'{formula} {relation} 0' if formula and 'begin' not in formula else f'a_{{n+1}} {relation} a_n',
                why,
            )
        return step(f'Es {name} desde n = {start}', rf'a_{{n+1}} {relation} a_n\quad (n \ge {start})', why)
    return step(
        'No es monótona',
        rows(*(f'a_{{{i + 1}}} {"<" if signs[i] > 0 else ">"} a_{{{i + 2}}}' for i in _turning(signs))),
        'Unas veces sube y otras baja.',
    )


def _sign_of(change, k, i, a, b):
    """The sign of aᵢ₊₁ − aᵢ: doubles that agree do not tell it."""
    if abs(b - a) > 1e-13 * max(abs(a), abs(b)):
        return 1 if b > a else -1
    exact = change.subs(k, i)
    found = (exact, 0) if exact.is_Rational else reading_at(change, k, S(i), 12)
    return int(sp.sign(found[0])) if isinstance(found, tuple) and abs(found[0]) > found[1] else 0


def _turning(signs):
    at = next(i for i in range(1, len(signs)) if signs[i] == -signs[i - 1] or signs[i] * signs[i - 1] <= 0)
    return (at - 1, at)


def _proved(change, k, start, sign):
    """Whether a quotient of polynomials keeps its sign from `start` on: all coefficients in n − start have it."""
    above, below = sp.fraction(sp.together(change))
    if not (above.is_polynomial(k) and below.is_polynomial(k)):
        return False
    shifted = [sp.Poly(part.subs(k, k + start), k).all_coeffs() if part.has(k) else [part] for part in (above, below)]
    kinds = [{int(sp.sign(value)) for value in coefficients if value != 0} for coefficients in shifted]
    return all(len(kind) == 1 for kind in kinds) and kinds[0].pop() * kinds[1].pop() == sign


def _bounds(term, k, values, far, limit):
    ends = [_bound(side, term, k, values, far, limit) for side in (-1, 1)]
    if None in ends:
        return step(
            f'En los {len(values)} primeros términos',
            rf'{decimal(min(values), 4)} \lesssim a_n \lesssim {decimal(max(values), 4)}',
            'Más adelante puede haber términos mayores o menores.',
        )
    low, high = ends
    if low.is_infinite and high.is_infinite:
        return step('No está acotada', r'\inf a_n = -\infty,\quad \sup a_n = \infty')
    if low.is_infinite or high.is_infinite:
        shown = rf'a_n \le {L(high)}' if low.is_infinite else rf'a_n \ge {L(low)}'
        return step('Acotada por un lado', shown, 'Por el otro lado no hay ningún tope.')
    return step('Está acotada', rf'{L(low)} \le a_n \le {L(high)}')


def _bound(side, term, k, values, far, limit):
    """The supremum (side 1) or the infimum (side −1); None when the terms that were looked at leave it open."""
    if limit == side * sp.oo:
        return limit
    if limit is None or not far:
        return None
    extreme, *reach = (max(side * value for value, _ in group) for group in ([(v, 0) for v in values], *far))
    if limit is S.NaN and reach[-1] > 1.5 * reach[-2] > 1.5 * abs(extreme):
        return side * sp.oo
    if limit is S.NaN and term.has(sp.sin, sp.cos, sp.tan) and sum(abs(side * v - extreme) < 1e-12 for v in values) < 3:
        return None
    if limit.is_finite and side * float(limit) >= extreme - 1e-13 * abs(extreme):
        bound, extreme = limit, side * float(limit)
    else:
        at = values.index(side * extreme) + 1
        bound = simplest(term.subs(k, at))
        bound = bound if len(L(bound)) < 40 else sp.Symbol(f'a_{at}', finite=True)
    return bound if max(reach) <= extreme + 1e-12 * abs(extreme) else None


def _limit(term, k):
    """The limit for whole n; nan when there is none, None when that cannot be told."""
    n = sp.Symbol('n', real=True)
    return within(8, lambda: whole_limit(term.xreplace({k: n}), Way(n, sp.oo))[0])
