"""Equations about a limit, a sum or an integral whose value depends on the unknown: each case is solved by itself.

A solution counts only where its case holds: Σ aⁿ = 1/3 has none, for the sum is 1/(1 − a) only if |a| < 1.
"""

import json
from dataclasses import dataclass
from itertools import product

from sympy import FiniteSet, S, Tuple, Union

from tv_board import LINE, equal, rows, width
from tv_core import UserError, step, sym, to_latex as L, variable_of
from tv_inner_cases import Choice, choices, chosen
from tv_measure import SLACK, Measure, size_of
from tv_periods import lies_in
from tv_regions import SIGNS, Region, region_answer, region_latex
from tv_relations import counter_beside, links_of, relations_of, solve_links
from tv_root_checks import discard
from tv_signs import WANTED
from tv_solutions import Unknown, Way, answer_of, either, in_order, united
from tv_system_answers import Answers, system_answer
from tv_systems import solve_system, within_bounds
from tv_values import exact_at

TITLES = {
    'limit': 'Calcular el límite',
    'summation': 'Calcular la suma',
    'product': 'Calcular el producto',
    'integrate': 'Calcular la integral',
}


def solved_by_cases(pieces, names, typed_with, brackets):
    """The answer record; None where no operation inside has cases, or these depend on other letters too.

    `names` are the unknowns asked for, if any; `typed_with` gives the LaTeX of the question for its unknowns.
    """
    found = choices(lambda: links_of(pieces, map(sym, names)))
    if not any(choice.made for choice in found):
        return None
    said = []
    for choice in found:
        with chosen(choice):
            said += relations_of(pieces, names)
        said += relations_of([text for alternatives in choice.conditions for texts in alternatives for text in texts], names)
    unknowns = [sym(name) for name in names] or [variable_of({}, *said)]
    if Tuple(*said).free_symbols - set(unknowns) or any(relation.has(S.ImaginaryUnit) for relation in said):
        return None
    typed = typed_with([unknown.name for unknown in unknowns])
    if len(unknowns) > 1:
        return _system(found, pieces, unknowns, typed)
    return _one_unknown(found, pieces, Unknown(unknowns[0], n=counter_beside(unknowns)), typed, brackets)


@dataclass
class _Case:
    """What an equation is in one case, the numbers of that case, and the solutions among them."""

    choice: Choice
    links: list
    numbers: object
    found: Way

    @property
    def title(self):
        title = f'Si {self.choice.said}'
        return title if len(title) <= 32 else 'Otro caso'

    @property
    def is_solved(self):
        """Whether it took more than to look at a few numbers."""
        return bool(self.found.steps)


def _one_unknown(found, pieces, unknown, typed, brackets):
    cases = []
    for choice in found:
        with chosen(choice):
            links = links_of(pieces, [unknown.symbol])
        numbers = _numbers_of(choice, unknown)
        cases.append(_Case(choice, links, numbers, _solutions(links, numbers, choice, unknown, brackets)))
    whole = Region() if any(isinstance(case.found, Region) for case in cases) else Way()
    whole.steps = _operations(found)
    solved = [case for case in cases if case.is_solved]
    for case in cases:
        whole.steps.append(step(case.title, _equation(case, unknown, len(solved) > 1)))
        whole.steps += case.found.steps if solved == [case] else []
        whole.warnings += case.found.warnings
    if isinstance(whole, Region):
        if any(getattr(case.found, 'period', None) or _repeats(case.found, unknown) for case in cases):
            raise UserError('Indica un intervalo con sus dos extremos, como 0 <= x <= 2pi.')
        sets = [case.found.set if isinstance(case.found, Region) else FiniteSet(*case.found.roots) for case in cases]
        whole.set = Union(*sets)
        return region_answer(whole, unknown, typed)
    whole.roots = in_order(united(dict.fromkeys(root for case in cases for root in case.found.roots)))
    whole.among = next((case.found.among for case in cases if case.found.among), ())
    return answer_of(whole, unknown, typed)


def _numbers_of(choice, unknown):
    """Where the case holds."""
    numbers = S.Reals
    for alternatives in choice.conditions:
        numbers = numbers.intersect(Union(*(_common(texts, unknown) for texts in alternatives)))
    return numbers


def _common(texts, unknown):
    if not texts:
        return S.Reals
    found = solve_links(links_of(texts, [unknown.symbol]), unknown)
    return found.set if isinstance(found, Region) else FiniteSet(*found.roots)


def _solutions(links, numbers, choice, unknown, brackets):
    x = unknown.symbol
    left = [link for link in links if link[1].has(x)]
    if not all(_holds(link, {}) for link in links if link not in left):
        return Way()
    if isinstance(numbers, FiniteSet) or numbers.is_empty:
        return Way(roots=[point for point in numbers if all(_holds(link, {x: point}) for link in left)])
    if not left:
        return Region(numbers)
    found = solve_links(left, unknown, brackets)
    if getattr(found, 'period', None) or _repeats(found, unknown):
        texts = [text for alternatives in choice.conditions for text in alternatives[0]]
        return solve_links([*left, *links_of(texts, [x])], unknown, brackets)
    why = f'Aquí debe ser {choice.said}.'
    if isinstance(found, Region):
        inside = found.set.intersect(numbers)
        if inside != found.set:
            found.set = inside
            found.end(unknown, 'Aplicar la condición', why)
        return found
    discard(found, unknown, [root for root in found.roots if not lies_in(root, numbers)], why)
    broken = [root for root in found.roots if x.name in choice.whole and not _is_whole(root)]
    return discard(found, unknown, broken, f'{x} cuenta los términos: es un número entero.')


def _is_whole(root):
    size = size_of(root)
    return abs(size - round(size)) <= SLACK * max(1, abs(size))


def _holds(link, values):
    relation, typed = link
    return Measure(typed).sign(values) in WANTED[relation.rel_op]


def _repeats(found, unknown):
    return any(root.has(unknown.n) for root in found.roots)


def _operations(found):
    """The steps that tell what each operation inside comes to."""
    steps = {}
    for choice in found:
        for asked, (record, _) in choice.made.items():
            whole = equal(record['inputLatex'], record['latex'])
            if width(whole) > LINE and r'\begin' in record['latex']:
                whole = rows(record['inputLatex'], f'= {record["latex"]}')
            why = record['told'] if len(record['told']) <= 140 and r'\begin' not in record['latex'] else None
            steps[asked] = step(TITLES[json.loads(asked)['op']], whole, why)
    return list(steps.values())


def _equation(case, unknown, with_solutions):
    """What is to hold in a case, and where that is all that is told of it, what follows."""
    signs = {**SIGNS, '==': '=' if case.found.roots or case.is_solved or isinstance(case.found, Region) else r'\ne'}
    x = unknown.symbol
    point = next(iter(case.numbers)) if isinstance(case.numbers, FiniteSet) and len(case.numbers) == 1 else x
    links = [_put(relation, {x: point}) for relation, _ in case.links]
    written = [equal(L(link.lhs), L(link.rhs), sign=signs[link.rel_op]) for link in links]
    if not with_solutions or not case.is_solved:
        return rows(*written)
    if isinstance(case.found, Region):
        return rows(*written, rf'\Rightarrow\; {region_latex(case.found, unknown)}')
    return rows(*written, rf'\Rightarrow\; {either(x, case.found.roots) if case.found.roots else r"\text{sin solución}"}')


def _system(found, pieces, unknowns, typed):
    """Several unknowns: what a case asks of them is part of the system."""
    answers = Answers(steps=_operations(found))
    for choice in found:
        with chosen(choice):
            asked = links_of(pieces, unknowns)
        for alternative in product(*choice.conditions):
            links = asked + links_of([text for texts in alternative for text in texts], unknowns)
            fixed = {sides[0]: sides[1] for sides in _equalities(links) if sides[0].is_Symbol and sides[1].is_number}
            links = [(_put(relation, fixed), exact_at(typed, fixed)) for relation, typed in links]
            left = [link for link in links if link[1].free_symbols]
            if all(_holds(link, {}) for link in links if link not in left):
                steps, values = _rest(left, [unknown for unknown in unknowns if unknown not in fixed])
                values = [{**fixed, **one} for one in values]
                if values:
                    title = f'Si {choice.said}' if len(choice.said) < 30 else 'Plantear el sistema'
                    answers.add(title, rows(*(equal(*map(L, sides)) for sides in _equalities(left or asked)))).steps += steps
                    answers.found += [one for one in values if one not in answers.found]
    return system_answer(answers, unknowns, typed)


def _put(relation, fixed):
    return relation.func(*(exact_at(side, fixed) for side in relation.args), evaluate=False)


def _equalities(links):
    return [relation.args for relation, _ in links if relation.rel_op == '==']


def _rest(links, unknowns):
    """The steps to the values of the unknowns that a case leaves open, and these values."""
    if not unknowns:
        return [], [{}]
    if not links:
        raise UserError('Hay infinitas soluciones: fija el valor de alguna letra.')
    if len(unknowns) == 1:
        unknown = Unknown(unknowns[0], n=counter_beside(unknowns))
        found = solve_links(links, unknown)
        if isinstance(found, Region) or _repeats(found, unknown):
            raise UserError('Hay infinitas soluciones: fija el valor de alguna letra.')
        return found.steps, [{unknowns[0]: root} for root in found.roots]
    equations = [link for link in links if link[0].rel_op == '==']
    answers = solve_system([link[0].args for link in equations], unknowns, False, [link[1] for link in equations])
    answers = within_bounds(answers, [link for link in links if link not in equations], unknowns)
    return answers.steps, answers.found
