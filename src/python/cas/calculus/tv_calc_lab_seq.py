"""Applications of calculus. For now: the study of a sequence."""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_calc_lab_base import L, expr_of, only_var
from tv_core import UserError, decimal, result, simplest, step, steps_ending_in, sym, value_at

# How many terms are looked at where no proof is at hand.
TRIED = 200
SHOWN = 6


def op_sequence(request):
    """First terms, monotony, bounds and limit of aₙ, with n from 1."""
    term = expr_of(request, 'expr', 'el término general aₙ')
    letters = term.free_symbols
    n = next(iter(letters)) if len(letters) == 1 else sym('n')
    only_var(term, n, 'El término general')
    k = sp.Symbol('n', integer=True, positive=True)
    term = term.subs(n, k)
    values = [value_at(term, {k: float(i)}) for i in range(1, TRIED + 1)]
    if any(value is None or isinstance(value, complex) for value in values[:SHOWN]):
        raise UserError('El término general no tiene un valor real para los primeros n.')
    values = [value for value in values if value is not None and not isinstance(value, complex)]
    limit = _limit(term, k, values)
    steps = [_first_terms(term, k), _monotony(term, k, values), _bounds(term, k, values, limit)]
    shown = r'\lim_{n \to \infty} a_n'
    warnings = []
    if limit is None:
        steps.append(
            step(
                'Límite',
                rf'{shown}\ \text{{no existe}}',
                'Los términos no se acercan a un único valor: la sucesión diverge.',
            )
        )
        return result(S.NaN, text='no existe', latex=rf'{shown}\ \text{{no existe}}', numeric=False, steps=steps)
    why = (
        'Es un número: la sucesión converge.'
        if limit.is_finite
        else (
            'Los términos crecen sin límite: la sucesión diverge.'
            if limit > 0
            else 'Los términos bajan sin límite: la sucesión diverge.'
        )
    )
    latex = f'{shown} = {L(limit)}'
    steps.append(step('Límite', latex, why))
    return result(
        limit, latex=latex, steps=steps_ending_in(steps, latex), warnings=warnings, inputLatex=f'a_n = {L(term)}'
    )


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


def _monotony(term, k, values):
    signs = [0 if abs(b - a) <= 1e-13 * max(abs(a), abs(b)) else 1 if b > a else -1 for a, b in zip(values, values[1:])]
    if not any(signs):
        return step('Constante', 'a_{n+1} = a_n', 'Todos los términos son iguales.')
    change = simplest(term.subs(k, k + 1) - term)
    formula = equal('a_{n+1} - a_n', L(change)) if len(L(change)) < 90 else None
    for sign, name, relation in ((1, 'creciente', '>'), (-1, 'decreciente', '<')):
        if -sign in signs[-20:] or sign not in signs:
            continue
        start = max((i + 2 for i, found in enumerate(signs) if found == -sign), default=1)
        why = (
            'La diferencia de términos seguidos tiene siempre ese signo.'
            if _proved(change, k, start, sign)
            else f'Comprobado en los {TRIED} primeros términos.'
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


def _bounds(term, k, values, limit):
    low, high = min(values), max(values)
    if (
        limit is None
        and max(abs(value) for value in values[TRIED // 2 :]) < 2 * max(abs(value) for value in values[: TRIED // 2])
        and min(values.count(low), values.count(high)) < 3
    ):
        return step(
            f'En los {TRIED} primeros términos',
            rf'{decimal(low, 4)} \lesssim a_n \lesssim {decimal(high, 4)}',
            'Más adelante puede haber términos algo mayores o menores.',
        )
    ends = []
    for extreme, infinite in ((low, -sp.oo), (high, sp.oo)):
        growing = (
            abs(values[-1]) > 10 * max(1, abs(values[TRIED // 10]))
            and (values[-1] if infinite > 0 else -values[-1]) > 0
        )
        if limit == infinite or (limit is None and growing):
            ends.append(None)
        elif (
            limit is not None
            and limit.is_finite
            and abs(extreme - float(limit)) <= 0.02 * max(1e-9, high - low)
            and extreme == values[-1]
        ):
            ends.append(L(limit))
        else:
            ends.append(L(simplest(term.subs(k, values.index(extreme) + 1))))
    if ends == [None, None]:
        return step('No está acotada', r'|a_n| \to \infty')
    if None in ends:
        return step(
            'Acotada por un lado',
            rf'a_n \ge {ends[0]}' if ends[0] else rf'a_n \le {ends[1]}',
            'Por el otro lado no hay ningún tope.',
        )
    return step('Está acotada', rf'{ends[0]} \le a_n \le {ends[1]}')


def _limit(term, k, values):
    """The limit, checked against far terms; None when there is none."""
    m = sp.Symbol('m', integer=True, positive=True)
    if any(part.base.is_negative or part.base == -1 for part in term.atoms(sp.Pow) if part.exp.has(k)) or term.has(
        sp.sin, sp.cos
    ):
        halves = [_try(sp.simplify(term.subs(k, 2 * m + i)), m) for i in (0, 1)]
        if None not in halves and halves[0] == halves[1]:
            return halves[0]
        if None not in halves:
            return None
    found = _try(term, k)
    if found is not None and found.is_finite and len(values) == TRIED:
        far = value_at(term, {k: 1e4}) or values[-1]
        if not isinstance(far, complex) and abs(far - float(found)) > 0.1 * max(1, abs(float(found))):
            return None
    return found


def _try(term, k):
    for way in (sp.limit, sp.limit_seq):
        try:
            found = way(term, k, sp.oo)
        except Exception:
            continue
        if (
            found is not None
            and not isinstance(found, sp.AccumBounds)
            and not found.has(sp.Limit, S.NaN)
            and not found.free_symbols
        ):
            return found
    return None
