"""Systems of equations: which method fits, and the check of every solution in the equations as they were typed."""

from itertools import product as every

import sympy as sp

from tv_board import rows
from tv_core import UserError, spoken, step, value_at
from tv_disguised_systems import by_new_letters, unwrapped
from tv_domain import conditions
from tv_linear_systems import is_linear, linear_answers
from tv_measure import Measure, difference
from tv_polynomial_systems import REPEATING, by_elimination, isolate_and_solve, single_solutions
from tv_regions import SPOKEN_SIGNS
from tv_root_checks import outcomes_of, plugged
from tv_signs import WANTED
from tv_solutions import Unknown, equation, listed
from tv_system_answers import Answers, counters_in, system_latex
from tv_values import exact_at

FARTHEST = 12  # periods from 0 within which the members of a repeating solution are listed


def solve_system(equations, unknowns, complex_domain=False, typed=None):
    """`equations` are (left, right) pairs, `typed` their differences with nothing cancelled.

    Unknowns that stay free appear in the values of the others.
    """
    typed = typed or [difference(*pair) for pair in equations]
    answers = _proposed(equations, unknowns, complex_domain)
    found = answers.found
    answers.found = [one for one in found if not any(other.items() < one.items() for other in found)]
    false = [values for values in answers.found if not all(_fulfils(values, one, complex_domain) for one in typed)]
    if false:
        answers.found = [values for values in answers.found if values not in false]
        why = 'Al sustituir, alguna de las ecuaciones originales no se cumple o no está definida.'
        answers.add('Descartar soluciones', system_latex(answers, unknowns, complex_domain), why)
    if any(len(values) < len(unknowns) for values in answers.found) and conditions(sp.Tuple(*typed), *unknowns):
        answers.warnings.append('Valen solo donde las ecuaciones están definidas.')
    letters = sp.Tuple(*typed).free_symbols - set(unknowns)
    if letters and not all(is_linear(sp.expand(left - right), unknowns) for left, right in equations):
        names = listed(sorted(map(spoken, letters)))
        answers.warnings.append(
            f'Es el caso general: vale donde las fórmulas tienen sentido, y algún valor de {names} puede dar otro resultado.'
        )
    return answers


def within_bounds(answers, bounds, unknowns):
    """Keeps the solutions that fulfil further inequalities, each (relation, typed): x > 0."""
    if bounds and counters_in(*answers.found):
        answers.found = [member for values in answers.found for member in _members_within(values, bounds)]
        return answers.add(
            'Dar valores enteros', system_latex(answers, unknowns), 'Solo valen las que cumplen las condiciones.'
        )
    for relation, typed in bounds:
        if any(len(values) < len(unknowns) or sp.Tuple(*values.values()).free_symbols for values in answers.found) or (
            typed.free_symbols - set(unknowns)
        ):
            raise UserError('Con letras o con infinitas soluciones, un sistema solo puede llevar ecuaciones.')
        kept = [values for values in answers.found if Measure(typed).sign(values) in WANTED[relation.rel_op]]
        if kept != answers.found:
            answers.found = kept
            answers.add(
                'Aplicar la condición',
                system_latex(answers, unknowns),
                f'Debe ser {spoken(relation.lhs)} {SPOKEN_SIGNS[relation.rel_op]} {spoken(relation.rhs)}.',
            )
    return answers


def _members_within(values, bounds):
    """The members of a repeating solution that fulfil bounds of first degree, which must leave only some near 0."""
    counters, letters = counters_in(values), set(values)
    whole = sp.Tuple(*values.values(), *(typed for _, typed in bounds))
    sides = [exact_at(relation.lhs - relation.rhs, values) for relation, _ in bounds]
    is_plain = all(is_linear(sp.expand(side), counters) for side in sides)
    if whole.free_symbols - letters - set(counters) or len(counters) > 2 or not is_plain:
        raise UserError(REPEATING)
    tests = [(Measure(side), WANTED[relation.rel_op]) for side, (relation, _) in zip(sides, bounds)]
    grid = _counts(counters, range(-FARTHEST, FARTHEST + 1))
    kept = [counts for counts in grid if all(measure.sign(counts) in wanted for measure, wanted in tests)]
    origin = dict.fromkeys(counters, 0)
    ends = [value_at(side.subs(origin) / side.diff(n), {}) for side in sides for n in counters if side.has(n)]
    if any(abs(count) >= FARTHEST for count in (*ends, *(count for counts in kept for count in counts.values()))):
        raise UserError('Quedan demasiadas soluciones: da a cada incógnita un intervalo corto, como 0 <= x <= 2pi.')
    return [{unknown: exact_at(value, counts) for unknown, value in values.items()} for counts in kept]


def _counts(counters, numbers):
    """Every way of giving the counters these numbers."""
    return (dict(zip(counters, map(sp.Integer, counts))) for counts in every(numbers, repeat=len(counters)))


def _proposed(equations, unknowns, complex_domain=False):
    sides = [sp.expand(left - right) for left, right in equations]
    if all(is_linear(side, unknowns) for side in sides):
        return linear_answers(equations, sides, unknowns)
    answers = None
    if not complex_domain:
        answers = by_new_letters([left - right for left, right in equations], unknowns, _proposed)
        answers = answers or unwrapped(equations, unknowns, _proposed)
    if answers is None and len(unknowns) == len(sides) == 2:
        answers = isolate_and_solve(equations, sides, unknowns, complex_domain)
        answers = answers or _one_alone(equations, unknowns, complex_domain)
    if answers is None and not all(sp.numer(sp.together(side)).is_polynomial(*unknowns) for side in sides):
        answers = _with_data(equations, unknowns, complex_domain)
    return answers or by_elimination(sides, unknowns, complex_domain)


def _with_data(equations, unknowns, complex_domain):
    """What the system tells outright, as n = 4 beside M = C(1 + r)ⁿ, goes into the rest."""
    told = [pair for pair in equations if pair[0] in unknowns and not pair[1].free_symbols]
    data = dict(told)
    rest = [tuple(exact_at(side, data) for side in pair) for pair in equations if pair not in told]
    others = [unknown for unknown in unknowns if unknown not in data]
    if not data or not rest or not others:
        return None
    if len(rest) == len(others) == 1:
        way = single_solutions(*rest[0], others[0], complex_domain)
        answers = Answers(way.steps, [] if way.always else [{others[0]: root} for root in way.roots], way.warnings)
    else:
        answers = _proposed(rest, others, complex_domain)
    answers.steps.insert(0, step('Sustituir los datos', rows(*(equation(*pair) for pair in rest))))
    answers.found = [data | values for values in answers.found]
    return answers


def _one_alone(equations, unknowns, complex_domain):
    """An equation that has only one of the two unknowns is solved first."""
    for alone, other in (equations, equations[::-1]):
        for here, there in (unknowns, unknowns[::-1]):
            if sp.Tuple(*alone).has(there):
                continue
            first = single_solutions(*alone, here, complex_domain)
            if first.always:
                return None
            answers = Answers(first.steps, warnings=first.warnings)
            for root in first.roots:
                sides = [exact_at(side, {here: root}) for side in other]
                if not sp.Tuple(*sides).has(sp.nan, sp.zoo):
                    second = single_solutions(*sides, there, complex_domain)
                    answers.warnings += second.warnings
                    answers.found += (
                        [{here: root}] if second.always else [{here: root, there: value} for value in second.roots]
                    )
            why = f'Cada valor de {here} se lleva a la otra ecuación.'
            return answers.add(f'Hallar {there}', system_latex(answers, unknowns, complex_domain), why)
    return None


def _fulfils(values, typed, complex_domain):
    """With letters or free unknowns: for some of their values. Of a repeating solution, all members or none."""
    if counters := counters_in(values):
        verdicts = {
            _fulfils({unknown: exact_at(value, counts) for unknown, value in values.items()}, typed, complex_domain)
            for counts in _counts(counters, (0, 1, -1, 2))
        }
        if len(verdicts) > 1:
            raise UserError(REPEATING)
        return verdicts.pop()
    for unknown, value in values.items():
        typed = plugged(typed, unknown, value)
    if complex_domain:
        terms = [value_at(term, dict.fromkeys(typed.free_symbols, 1.37)) for term in typed.args]
        return None not in terms and abs(sum(terms)) <= 1e-7 * max(1, *map(abs, terms))
    return any(outcomes_of(typed, sp.S.Zero, Unknown(sp.Dummy(real=True)), sp.S.One))
