"""Systems that are not linear: one unknown isolated and put into the rest, or else elimination by a general method."""

from itertools import product as every

import sympy as sp
from sympy import Poly, S

from tv_board import rows
from tv_core import UserError, spoken
from tv_equations import solve_equation
from tv_measure import Measure, difference, vanishes
from tv_patience import within
from tv_real_solutions import real_solutions
from tv_regions import Region
from tv_solutions import Unknown, Way, equation, follows
from tv_system_answers import Answers, ordered_system, system_latex
from tv_values import exact_at

MOST_CASES = 32
PATIENCE = 5  # seconds for the general method
REPEATING = 'El sistema tiene infinitas soluciones que se repiten: resuelve una ecuación y sustituye en la otra.'
TOO_HARD = 'El sistema es demasiado complicado para resolverlo exactamente.'


def single_solutions(left, right, unknown, complex_domain, counter=None):
    """The way to one unknown of a system; `always` when any value will do. Roots may repeat only with a `counter`."""
    sought = Unknown(unknown, complex_domain, Unknown.n if counter is None else counter)
    if complex_domain or (left.free_symbols | right.free_symbols) - {unknown} or (left - right).is_polynomial(unknown):
        way = solve_equation(left, right, sought, brief=True)
    else:
        way = real_solutions(sp.Eq(left, right, evaluate=False), difference(left, right), [], sought)
        if isinstance(way, Region):
            if not way.set.is_empty and sp.simplify(left - right) != 0:
                raise UserError('El sistema se cumple en tramos enteros: resuelve una ecuación y sustituye en la otra.')
            way = Way(way.steps, always='' if way.set.is_empty else way.steps[-1]['latex'])
    if any(root.has(sought.n) for root in way.roots) and (counter is None or complex_domain or way.among):
        raise UserError(REPEATING)
    return way


def counters_beside(*expressions):
    """Letters to count solutions that repeat, none of which the expressions have."""
    taken = {symbol.name for symbol in sp.Tuple(*expressions).free_symbols}
    return (sp.Symbol(name, integer=True) for name in 'nkmjpqlrs' if name not in taken)


def isolate_and_solve(equations, sides, unknowns, complex_domain):
    """Two equations, of which one is of first degree in an unknown. None when neither is."""
    choices = []
    for i, side in enumerate(sides):
        for unknown in unknowns:
            if not side.is_polynomial(unknown) or sp.degree(side, unknown) != 1:
                continue
            head = sp.expand(side).coeff(unknown, 1)
            choices.append(((bool(head.free_symbols), abs(head) != 1 if head.is_number else True, i), i, unknown, head))
    if not choices:
        return None
    _, i, here, head = min(choices, key=lambda choice: choice[0])
    there = next(unknown for unknown in unknowns if unknown != here)
    rest = sp.expand(sides[i] - head * here)
    isolated = sp.cancel(-rest / head) if head.has(there) else sp.expand(-rest / head)
    answers = Answers()
    answers.add(
        f'Despejar {here}',
        equation(here, isolated),
        f'En la {"segunda" if i else "primera"} ecuación {here} no está elevada a nada.',
    )
    left, right = (exact_at(side, {here: isolated}) for side in equations[1 - i])
    answers.add(
        f'Sustituir en la {"primera" if i else "segunda"}',
        equation(left, right),
        'Queda una ecuación con una sola incógnita.',
    )
    if (left - right).has(S.NaN, S.ComplexInfinity):
        return None
    counter = None if head.has(there) else next(counters_beside(*sides))
    way = single_solutions(left, right, there, complex_domain, counter)
    answers.steps += way.steps
    answers.warnings += way.warnings
    answers.found = [
        {there: root, here: worked_out(exact_at(isolated, {there: root}))}
        for root in way.roots
        if not vanishes(exact_at(head, {there: root}))
    ]
    if way.always:
        answers.found = [{here: isolated}]
    if head.has(there):
        _add_case_apart(answers, head, [sides[i], sides[1 - i]], here, there, complex_domain)
    return answers.add(
        f'Hallar {here}',
        system_latex(answers, unknowns, complex_domain),
        f'Cada valor de {there} se lleva a {here} = {spoken(isolated)}.' if answers.found else None,
    )


def worked_out(value):
    return value.evalf(15) if value.has(sp.Float) else sp.expand(sp.radsimp(value))


def by_elimination(sides, unknowns, complex_domain):
    """No school method: a Gröbner basis, kept to sizes that end soon."""
    sides = [sp.expand(sp.numer(sp.together(side))) for side in sides]
    if not all(side.is_polynomial(*unknowns) for side in sides) or len(sides) < len(unknowns):
        raise UserError('No conozco un método para este sistema.')
    if sp.prod(Poly(side, *unknowns).total_degree() for side in sides) > MOST_CASES:
        raise UserError(TOO_HARD)
    found = within(PATIENCE, lambda: _eliminated(sides, unknowns, complex_domain))
    if found is None:
        raise UserError(TOO_HARD)
    return Answers(found=found).add(
        'Sin método escolar',
        ordered_system(sides, unknowns),
        'Se reduce el sistema a ecuaciones con una sola incógnita por un método general (bases de Gröbner).',
    )


def _eliminated(sides, unknowns, complex_domain):
    """Each unknown has a polynomial of its own; of their real roots, the combinations that fulfil the system."""
    if complex_domain or any(side.free_symbols - set(unknowns) for side in sides):
        return sp.solve(sides, unknowns, dict=True) or None  # its empty list may as well be a failure
    candidates = []
    for unknown in unknowns:
        order = sorted(unknowns, key=lambda other: other == unknown)
        own = sp.groebner(sides, *order, order='lex', extension=True).exprs[-1]
        if own == 0 or own.free_symbols - {unknown}:
            return sp.solve(sides, unknowns, dict=True) or None
        candidates.append(solve_equation(own, S.Zero, Unknown(unknown), brief=True).roots)
    measures = [Measure(side) for side in sides]
    combinations = (dict(zip(unknowns, values)) for values in every(*candidates))
    return [values for values in combinations if all(measure.sign(values) == 0 for measure in measures)]


def _add_case_apart(answers, head, sides, here, there, complex_domain):
    """Isolating divided by `head`: where that is 0 there may be more solutions."""
    for root in single_solutions(head, S.Zero, there, complex_domain).roots:
        first, second = (sp.expand(exact_at(side, {there: root})) for side in sides)
        if not vanishes(first) or (first + second).has(S.NaN, S.ComplexInfinity):
            continue
        way = single_solutions(second, S.Zero, here, complex_domain)
        if way.roots or way.always:
            why = f'Para despejar {here} se dividió entre {spoken(head)}, que aquí es 0.'
            said = way.always or rows(*follows(equation(second), here, way.roots))
            answers.add(f'Caso {there} = {spoken(root)}', said, why)
            answers.found += [{there: root}] if way.always else [{there: root, here: value} for value in way.roots]
