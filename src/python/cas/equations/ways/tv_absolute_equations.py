"""Equations with absolute values."""

import sympy as sp
from sympy import Abs, S

from tv_board import rows
from tv_core import spoken, to_latex as L
from tv_root_checks import discard, kernels, satisfies
from tv_solutions import OR, Unknown, Way, either, equation, in_order, statement, united
from tv_substitution import letter_for, through


def absolute_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    whole = sp.expand(left - right)
    bars = sorted(
        (kernel for kernel in kernels(whole, x) if isinstance(kernel, Abs)), key=lambda kernel: kernel.sort_key()
    )
    way = Way()
    if bars == [Abs(x)] and whole.has(x**2):
        t = letter_for(unknown)
        inner = whole.subs(bars[0], t).replace(
            lambda part: part.is_Pow and part.base == x and part.exp % 2 == 0, lambda part: t**part.exp
        )
        if not inner.has(x):
            way.add(
                'Cambio de variable',
                rf'{L(t)} = |{L(x)}|,\quad {L(x**2)} = {L(t**2)}',
                'Un número y su valor absoluto tienen el mismo cuadrado.',
            )
            return through(way, bars[0], t, inner, unknown, solve, depth, 'Un valor absoluto nunca es negativo.')
    if len(bars) == 1:
        factor, rest = whole.coeff(bars[0], 1), whole.coeff(bars[0], 0)
        if not factor.has(x) and sp.expand(factor * bars[0] + rest - whole) == 0:
            return _one_absolute(way, bars[0], sp.expand(-rest / factor), left, right, unknown, solve, depth)
    if len(bars) == 2 and 0 in (sp.expand(whole - bars[0] + bars[1]), sp.expand(whole + bars[0] - bars[1])):
        return _two_cases(way, bars[0].args[0], bars[1].args[0], unknown, solve, depth)
    if whole.free_symbols == {x} and all(bar.args[0].is_polynomial(x) for bar in bars):
        return _by_intervals(way, whole, bars, unknown, solve, depth)
    return None


def _one_absolute(way, bar, value, left, right, unknown, solve, depth):
    x = unknown.symbol
    if (left, right) != (bar, value):
        way.add('Despejar el valor absoluto', equation(bar, value))
    if value.is_negative:
        return way.add('Conclusión', statement(way, unknown), 'Un valor absoluto nunca es negativo.')
    if value == 0:
        way.add('Anular lo de dentro', equation(bar.args[0]), 'Solo el 0 tiene valor absoluto 0.')
        return way.follow(solve(bar.args[0], S.Zero, unknown, brief=True, depth=depth + 1))
    if value.has(x):
        bound = _linear_bound(value, x)
        way.add(
            'Condición',
            rf'{L(value)}\ge 0' + (rf' \;\Rightarrow\; {bound}' if bound and bound != rf'{L(value)}\ge 0' else ''),
            'Un valor absoluto nunca es negativo.',
        )
    _two_cases(way, bar.args[0], value, unknown, solve, depth)
    if way.always and not value.has(x):  # |⌊x⌋| = 3: whole intervals, which the search joins
        return None
    if way.always:  # one case is the condition itself: |x| = x
        way.always = bound or rf'{L(value)}\ge 0'
        return way.add(
            'Quedarse con la condición', way.always, 'Un caso se cumple siempre, así que basta la condición.'
        )
    false = [root for root in way.roots if value.has(x) and not satisfies(left, right, unknown, root)]
    return discard(way, unknown, false, f'No cumple {spoken(value)} ≥ 0.')


def _linear_bound(value, x):
    """2x ≥ 0 as x ≥ 0."""
    if not value.is_polynomial(x) or sp.degree(value, x) != 1 or value.free_symbols != {x}:
        return None
    slope, start = value.coeff(x, 1), value.coeff(x, 0)
    sign = r'\ge' if slope > 0 else r'\le'
    return rf'{L(x)}{sign} {L(-start / slope)}'


def _two_cases(way, inside, value, unknown, solve, depth):
    x = unknown.symbol
    cases = [(inside, value), (inside, sp.expand(-value))]
    if inside == x and not value.has(x):
        way.roots = [value, -value]
        return way.add(
            'Separar en dos casos', statement(way, unknown), 'Dos números opuestos tienen el mismo valor absoluto.'
        )
    way.add(
        'Separar en dos casos',
        rows(equation(*cases[0]) + r'\quad\text{o}', equation(*cases[1])),
        'Dos números con el mismo valor absoluto son iguales u opuestos.',
    )
    found = [solve(*case, unknown, brief=True, depth=depth + 1) for case in cases]
    way.roots = united(*(inner.roots for inner in found))
    way.always = next((inner.always for inner in found if inner.always), '')
    for inner in found:
        way.warnings += inner.warnings
    return way.add(
        'Resolver cada caso',
        (
            statement(way, unknown)
            if not way.always
            else rows(
                *(
                    equation(*case) + (r'\quad\text{(siempre)}' if inner.always else '')
                    for case, inner in zip(cases, found)
                )
            )
        ),
    )


def _by_intervals(way, whole, bars, unknown, solve, depth):
    """Takes the bars away between one change of sign and the next."""
    x = unknown.symbol
    turns = set()
    for bar in bars:
        turns.update(solve(bar.args[0], S.Zero, Unknown(x), depth=depth + 1).roots)
    if not all(turn.is_number for turn in turns) or not turns:
        return None
    turns = in_order(turns)
    way.add(
        'Cambios de signo',
        r',\quad '.join(equation(x, turn) for turn in turns),
        'Ahí se anula lo que hay dentro de cada valor absoluto.',
    )
    lines, whole_pieces = [], []
    for low, high in zip([None, *turns], [*turns, None]):
        inside = high - 1 if low is None else low + 1 if high is None else (low + high) / 2
        plain = whole
        for bar in bars:
            plain = plain.subs(bar, bar.args[0] if bar.args[0].subs(x, inside) > 0 else -bar.args[0])
        plain = sp.expand(plain)
        where = (
            rf'{L(x)} < {L(high)}'
            if low is None
            else rf'{L(x)}\ge {L(low)}' if high is None else rf'{L(low)}\le {L(x)} < {L(high)}'
        )
        inner = solve(plain, S.Zero, unknown, brief=True, depth=depth + 1)
        if inner.always:  # the bars are continuous, so the ends belong to the piece
            whole_pieces.append((low, high))
        fitting = [root for root in inner.roots if (low is None or root >= low) and (high is None or root < high)]
        way.roots += [root for root in fitting if root not in way.roots]
        result = (
            either(x, fitting)
            if fitting and r'\begin' not in either(x, fitting)
            else r'\text{ninguna}' if not fitting else ''
        )
        always = '0 = 0' if plain == 0 else rf'{L(plain)} \ne 0'
        lines.append(
            rf'{where}:\quad {equation(plain)} \;\Rightarrow\; {result}' if plain.has(x) else rf'{where}:\quad {always}'
        )
    way.add(
        'Resolver por tramos',
        rows(*lines),
        'En cada tramo se quitan las barras con el signo que toca, y solo valen las soluciones de ese tramo.',
    )
    if whole_pieces:
        way.always = _with_pieces(x, whole_pieces, way.roots)
    return way.add('Reunir las soluciones', statement(way, unknown))


def _with_pieces(x, pieces, roots):
    """−6 ≤ x ≤ −5 o x = 2."""
    joined = [pieces[0]]
    for low, high in pieces[1:]:
        joined[-1:] = [(joined[-1][0], high)] if joined[-1][1] == low else [joined[-1], (low, high)]
    said = [
        (
            rf'{L(x)} \le {L(high)}'
            if low is None
            else rf'{L(x)} \ge {L(low)}' if high is None else rf'{L(low)} \le {L(x)} \le {L(high)}'
        )
        for low, high in joined
    ]
    inside = [
        root
        for root in roots
        if any((low is None or root >= low) and (high is None or root <= high) for low, high in joined)
    ]
    return OR.join(said + [equation(x, root) for root in roots if root not in inside])
