"""A Riemann sum with n subintervals in closed form, and its limit."""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_core import UserError, decimal, result, spoken, step, sym, to_latex as L, value_at
from tv_definite import worked
from tv_integral_moves import integral
from tv_lab_definite import asymptotes_within
from tv_measures import function_of, interval_of, stated

# kind → its formula, and (weight, where a cell is sampled, subintervals in a cell) for each sum that it is made of
_KINDS = {
    'left': (r'\Delta x\sum_{i=0}^{n-1} f(x_i)', [(1, 0, 1)]),
    'right': (r'\Delta x\sum_{i=1}^{n} f(x_i)', [(1, 1, 1)]),
    'mid': (r'\Delta x\sum_{i=1}^{n} f\left(x_i - \tfrac{\Delta x}{2}\right)', [(1, S.Half, 1)]),
    'trap': (r'\frac{\Delta x}{2}\sum_{i=1}^{n}\left(f(x_{i-1}) + f(x_i)\right)', [(S.Half, 0, 1), (S.Half, 1, 1)]),
    'simpson': (
        r'\frac{\Delta x}{3}\sum_{i=1}^{n/2}\left(f_{2i-2} + 4f_{2i-1} + f_{2i}\right)',
        [(S.One / 6, 0, 2), (S(2) / 3, S.Half, 2), (S.One / 6, 1, 2)],
    ),
}
_HIGHEST_DEGREE = 12
n, i = sp.symbols('n i', integer=True, positive=True)


def op_riemann(request):
    """The sum of `kind` for `expr` between `lower` and `upper`."""
    if request.get('kind') not in _KINDS:
        raise UserError(f'Tipo de suma desconocido: {request.get("kind")}')
    formula, sums = _KINDS[request['kind']]
    x = sym('x')
    f, (a, b) = function_of(request, x), interval_of(request)
    poles = asymptotes_within(f, x, a, b)
    value = S.NaN if poles else worked(f, x, a, b).value
    if value is S.NaN:
        where = f' junto a x = {spoken(poles[0])}' if poles else ''
        raise UserError(f'f no está acotada{where}: no tiene integral de Riemann. Estúdiala como integral impropia.')
    steps = [
        step('Partir el intervalo', rows(rf'\Delta x = {L((b - a) / n)}', f'x_i = {L(a + (b - a) * i / n)}')),
        step('Escribir la suma', equal('S_n', formula), 'n debe ser par.' if request['kind'] == 'simpson' else None),
    ]
    limit = stated(r'\lim_{n\to\infty} S_n', value)
    closed = _closed_sum(f, x, a, b, sums)
    if closed is not None and all(_agrees(closed, _by_numbers(f, x, a, b, sums, at), at) for at in (2, 6, 10)):
        why = 'Con las fórmulas de Σi, Σi², Σi³…' if f.is_polynomial(x) else 'Los términos forman progresiones geométricas.'
        latex = rows(f'S_n = {L(closed)}', limit)
        steps += [
            step('Sumar', equal('S_n', L(closed)), why),
            step('Calcular el límite', limit, 'El límite de las sumas es la integral.'),
        ]
        return result(value, latex=latex, steps=steps)
    tried = {at: _by_numbers(f, x, a, b, sums, at) for at in (10, 100, 1000)}
    if None not in tried.values():
        steps.append(step('Algunas sumas', rows(*(rf'S_{{{at}}} \approx {decimal(s, 8)}' for at, s in tried.items()))))
    why = 'Las sumas tienden a la integral, que se calcula por otro camino.'
    steps.append(step('El límite es la integral', rows(stated(integral(f, x, a, b), value), limit), why))
    return result(value, latex=limit, steps=steps, warnings=['No encontré una fórmula cerrada para Sₙ.'])


def _closed_sum(f, x, a, b, sums):
    """For sums of powers of x and of exponentials; None for anything else."""
    if f.is_polynomial(x) and sp.degree(f, x) > _HIGHEST_DEGREE:
        return None
    total = S.Zero
    for term in sp.Add.make_args(sp.expand(f)):
        rate = sp.cancel(term.diff(x) / term) if term != 0 else S.Zero
        for weight, place, size in sums:
            width, count = size * (b - a) / n, sp.Dummy(integer=True, positive=True)
            if term.is_polynomial(x):
                part = sp.summation(sp.expand(term.subs(x, a + (i - 1 + place) * width)), (i, 1, count))
            elif not rate.has(x):
                part = term.subs(x, a + place * width) * (sp.exp(rate * (b - a)) - 1) / (sp.exp(rate * width) - 1)
            else:
                return None
            total += weight * width * part.subs(count, n / size)
    return sp.factor(total) if f.is_polynomial(x) else sp.factor_terms(sp.together(total))


def _by_numbers(f, x, a, b, sums, count):
    total = 0.0
    for weight, place, size in sums:
        width, start, place = size * float(b - a) / count, float(a), float(place)
        heights = [value_at(f, {x: start + (cell + place) * width}) for cell in range(count // size)]
        if any(height is None or isinstance(height, complex) for height in heights):
            return None
        total += float(weight) * width * sum(heights)
    return total


def _agrees(closed, number, count):
    found = value_at(closed, {n: count})
    return None not in (found, number) and abs(found - number) <= 1e-9 * max(abs(number), 1)
