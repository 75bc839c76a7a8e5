"""Equations in which the unknown stands only inside one function: solved for the function first."""

from sympy import S

from tv_board import rows
from tv_core import fresh_letter, spoken
from tv_solutions import Unknown, Way, equation, follows, listed, statement, united

FACTORS_WHY = 'Un producto es 0 solo si lo es algún factor.'
# A factor that takes more steps than this is worked out before the eyes; a simpler one only gives its solutions.
EASY = 4
GATHER = 'Reunir las soluciones'


def letter_for(unknown):
    """The letter that stands for the function meanwhile."""
    return fresh_letter('tuvwspqz', unknown.symbol, complex_domain=unknown.complex)


def each_factor(way, factors, unknown, solve, depth, why=FACTORS_WHY):
    """Sets every factor to 0 and gathers what that gives."""
    x, found = unknown.symbol, []
    for factor in factors:
        inner = solve(factor, S.Zero, unknown, brief=True, depth=depth + 1)
        found.append((factor, inner))
        way.warnings += inner.warnings
    way.roots = united(*(inner.roots for _, inner in found))
    if all(len(inner.steps) < 2 and len(inner.roots) == 1 for _, inner in found):
        return way.add('Anular cada factor', statement(way, unknown), why)
    lines = []
    for factor, inner in found:
        lines += follows(equation(factor), x, inner.roots) if len(inner.steps) <= EASY else [equation(factor)]
    way.add('Anular cada factor', rows(*lines), why)
    for _, inner in found:
        if len(inner.steps) > EASY:
            way.steps += inner.steps[:-1] if inner.steps[-1]['title'] == GATHER and len(factors) > 1 else inner.steps
    return way if way.steps[-1]['latex'] == statement(way, unknown) else way.add(GATHER, statement(way, unknown))


def through(way, kernel, t, inner, unknown, solve, depth, why_not):
    """Solves inner = 0 in t = kernel, and then kernel = each value found. `why_not` says why a value is impossible."""
    title = f'Cambio {t} = {spoken(kernel)}'
    if way.steps or len(title) > 32:
        way.add(f'Escribir todo en {t}', equation(inner))
    else:
        way.add(title, equation(inner), f'{unknown.symbol} solo aparece dentro de {spoken(kernel)}.')
    found = solve(inner, S.Zero, Unknown(t, unknown.complex, unknown.n), brief=True, depth=depth + 1)
    way.steps += found.steps
    solved = [(value, solve(kernel, value, unknown, brief=True, depth=depth + 1)) for value in found.roots]
    way.warnings += [warning for part in (found, *(back for _, back in solved)) for warning in part.warnings]
    fitting = [(value, back) for value, back in solved if back.roots]
    lost = [value for value, back in solved if not back.roots]
    if lost:
        said = rows(*(equation(kernel, value) for value, _ in fitting)) if fitting else statement(Way(), unknown)
        names = listed([f'{t} = {spoken(value)}' for value in lost])
        way.add(f'Descartar {names}' if len(names) < 22 else 'Descartar valores', said, why_not)
    way.roots = united(*(back.roots for _, back in fitting))
    if len(fitting) == 1:
        if not lost:
            way.add('Deshacer el cambio', equation(kernel, fitting[0][0]))
        way.steps += fitting[0][1].steps
    elif fitting:
        way.add(
            'Deshacer el cambio',
            rows(
                *(
                    line
                    for value, back in fitting
                    for line in follows(equation(kernel, value), unknown.symbol, back.roots)
                )
            ),
        )
        way.add(GATHER, statement(way, unknown))
    return way
