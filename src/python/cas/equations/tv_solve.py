"""The operation `solve`: equations, inequalities and systems, with the way to their solutions."""

import re
from dataclasses import replace

import sympy as sp
from sympy import Eq
from sympy.core.function import AppliedUndef
from sympy.logic.boolalg import Boolean

from tv_complex_equations import solve_by_parts
from tv_complex_parts import PARTS
from tv_core import UserError, current, parse, result, split_top, sym, to_latex as L, typed_latex, value_at, variable_of
from tv_discussion import discussion
from tv_domain import conditions
from tv_equations import solve_equation
from tv_inner_cases import remembering
from tv_letters import add_provisos
from tv_linear_systems import augmented_matrix, is_linear
from tv_names import OPERATORS
from tv_reading import letters_named
from tv_regions import Region, region_answer
from tv_relations import counter_beside, links_of, relation_of, relations_of, solve_links
from tv_root_checks import discard, satisfies
from tv_solutions import Unknown, Way, answer_of
from tv_solve_cases import solved_by_cases
from tv_system_answers import system_answer
from tv_systems import solve_system, within_bounds
from tv_syntax import names_in, without_brackets

PART_NAMES = {'conjugate', 'conj', 're', 'im', 'arg'}
MOST_LIKELY = 'xyztuvwabcdmnpqrs'


def op_solve(request):
    """`expr`: one equation or inequality, or several separated by commas; `var`: the unknowns; `domain`: complex."""
    with remembering():
        return _solved(request)


def _solved(request):
    text = without_brackets(str(request.get('expr') or ''))
    complex_domain = request.get('domain') == 'complex'
    pieces = split_top(text)
    if not pieces:
        raise UserError('Escribe una ecuación, como x^2 - 5x + 6 = 0.')
    names = [name for name in split_top(without_brackets(str(request.get('var') or ''))) if name]
    if not complex_domain and current.names & {*OPERATORS}:

        def typed_for(unknowns):
            return typed_latex(', '.join(pieces), {name: sym(name) for name in unknowns})

        by_cases = solved_by_cases(pieces, names, typed_for, '(' in text)
        if by_cases is not None:
            return by_cases
    asked = _asked_for_parts(pieces, text)
    complex_domain |= bool(asked & {*names} if names else asked)
    if not names:
        read = [parse(piece, complex_names=asked) for piece in pieces]
        if not _letters(read) and not asked and all(isinstance(relation, Boolean) for relation in read):
            return truth(sp.And(*read), ', '.join(pieces))
        names = [min(asked)] if asked and not _letters(read) else _likely_unknowns([*map(relation_of, read)])
    try:
        relations = relations_of(pieces, names)
    except UserError:
        _refuse_matrices(_typed_sides(pieces))  # matrices of other sizes are never equal
        raise
    if len(names) == 1 < len(relations) and names[0] in (likely := _likely_unknowns(relations)):
        # Who asks for the x of x + y = 3 and x − y = 1 has no value of y.
        names += [name for name in likely if name != names[0]]
    # An equation typed with i has no meaning among the reals, where |z + i| would be √(z² + 1).
    complex_domain |= any(parse(piece, evaluate=False).has(sp.I) for piece in pieces)
    if complex_domain:
        relations = relations_of(pieces, names, True)
    for name in names:
        variable_of({'var': name})  # refuses what is no name
    unknowns = [sym(name, complex_domain) for name in names]
    typed = typed_latex(', '.join(pieces), {name: sym(name) for name in names})
    used = _letters(relations)
    _refuse_matrices([side for relation in relations for side in relation.args])
    missing = [unknown for unknown in unknowns if unknown not in used]
    numbers = {'i': 'la unidad imaginaria', 'e': 'el número e'}
    constant = numbers.get(str(missing[0])) if missing and str(missing[0]) in names_in(text) else None
    if constant:
        raise UserError(f'«{missing[0]}» es {constant}: escribe otra letra.')
    if missing and used:
        raise UserError(f'{missing[0]} no aparece en {"la ecuación" if len(relations) == 1 else "las ecuaciones"}.')
    links = links_of(pieces, unknowns)
    equations = [link for link in links if isinstance(link[0], Eq)]
    if complex_domain and len(equations) < len(links):
        raise UserError('Los números complejos no tienen orden: una desigualdad solo se resuelve en los reales.')
    if complex_domain and any(whole.has(*PARTS, sp.Abs) for _, whole in links):
        return _by_parts([whole for _, whole in links], unknowns, typed)
    if len(unknowns) > 1:
        if not equations:
            raise UserError('Un sistema con varias incógnitas debe llevar ecuaciones.')
        return _system(links, unknowns, typed, complex_domain)
    unknown = Unknown(unknowns[0], complex_domain, counter_beside(used))
    if equations and (complex_domain or any(link[1].free_symbols - {unknown.symbol} for link in links)):
        (equation, as_typed), others = equations[0], [link for link in links if link is not equations[0]]
        if len(equations) == len(links) > 1 and not complex_domain and _sides(equations, unknowns):
            return _system(equations, unknowns, typed, complex_domain)
        return answer_of(_in_general(equation, as_typed, others, unknown, '(' in text), unknown, typed)
    found = solve_links(links, unknown, '(' in text)
    return (region_answer if isinstance(found, Region) else answer_of)(found, unknown, typed)


def _asked_for_parts(pieces, text):
    """The letters whose conjugate, parts or argument stand in a text: read as real ones, they would be their own conjugates."""
    if not current.names & PART_NAMES:
        return set()
    unworked = dict.fromkeys(PART_NAMES, sp.Function('part'))  # the conjugate of a conjugate would be gone
    read = [parse(piece, unworked, letters_named(text), evaluate=False) for piece in pieces]
    parts = {part for relation in read for part in relation.atoms(*PARTS, AppliedUndef)}
    return {symbol.name for part in parts for symbol in part.free_symbols}


def _refuse_matrices(sides):
    if any(getattr(side, 'is_Matrix', False) for side in sides):
        raise UserError('Un sistema con matrices se resuelve con resolver(A, b), AX = B con A^(-1)·B, y XA = B con B·A^(-1).')


def _typed_sides(pieces):
    return [parse(side) for piece in pieces for side in re.split('[<>!]?=|[<>]', piece)]


def truth(relation, text):
    """Whether a relation without letters holds."""
    if letters_named(text) - {*current.definitions}:  # SymPy compares B·x and [5, 11] at once
        _refuse_matrices(_typed_sides(split_top(text)))
    settled = sp.simplify(relation)  # (1 + i)² = 2i is true, though SymPy does not see it at once
    if settled == sp.false and 'i' in names_in(text):  # 1210 = 1000(1 + i)² may be about interest
        current.warnings.append('«i» es la unidad imaginaria.')
    return result(settled if settled in (sp.true, sp.false) else relation, numeric=False, inputLatex=typed_latex(text))


def _in_general(equation, as_typed, others, unknown, brackets):
    """Among the complex numbers, or with letters: no search by numbers can follow there, but each root is put back."""
    letters = sp.Tuple(as_typed, *(whole for _, whole in others)).free_symbols - {unknown.symbol}
    if len(letters) == 1 and not unknown.complex:
        unknown = replace(unknown, letter=letters.pop())
    way = solve_equation(equation.lhs, equation.rhs, unknown, brackets)
    false = [root for root in way.roots if _breaks(as_typed, root, unknown)]
    discard(way, unknown, false, 'Ahí la ecuación original no está definida.')
    if way.always and conditions(as_typed, unknown.symbol):
        way.warnings.append('Se cumple donde los dos lados están definidos.')
    if not unknown.complex:
        add_provisos(way, equation, as_typed, unknown, others)
    elif others:
        if way.always or any(root.has(unknown.n) for root in way.roots):
            raise UserError('La primera ecuación tiene infinitas soluciones: resuelve las ecuaciones por separado.')
        false = [root for root in way.roots if not all(satisfies(*link.args, unknown, root) for link, _ in others)]
        discard(way, unknown, false, 'No cumple las demás ecuaciones.')
    elif any(_breaks(as_typed, root.subs(unknown.n, count), unknown) for root in way.roots for count in (0, 1, -1)):
        way.warnings.append('Salvo donde la ecuación no está definida.')
    return way


def _breaks(as_typed, root, unknown):
    """Whether the equation as it was typed has no value at a root."""
    if not unknown.complex:
        return not satisfies(as_typed, sp.S.Zero, unknown, root)
    x, point = unknown.symbol, value_at(root, {})
    values = [
        value_at(inside, {x: point}) for inside, sign in conditions(as_typed, x) if sign != '>=' and point is not None
    ]
    return any(value is not None and abs(value) < 1e-11 for value in values)


def _by_parts(wholes, unknowns, typed):
    """The answer to equations that ask for parts of their complex unknowns."""
    answers, (first, *others) = solve_by_parts(wholes, unknowns), unknowns
    if answers is not None and others:
        return system_answer(answers, unknowns, typed, True)
    way, unknown = Way(), Unknown(first, True)
    if answers is None:
        way.always = r',\ '.join(rf'{L(letter)}\in\mathbb{{C}}' for letter in unknowns)
        way.add('Identidad', way.always, 'Los dos lados tienen las mismas partes, sea cual sea el número.')
        if any(whole.has(sp.arg) or conditions(whole, *unknowns) for whole in wholes):
            way.warnings.append('Se cumple donde los dos lados están definidos.')
    else:
        way.steps, way.warnings = answers.steps, answers.warnings
        way.roots = [values[first] for values in answers.found]
    return answer_of(way, unknown, typed)


def _letters(relations):
    return set().union(*(relation.free_symbols for relation in relations))


def _likely_unknowns(relations):
    free = _letters(relations)
    equations = [relation for relation in relations if isinstance(relation, Eq)]
    if len(equations) < 2:
        return [str(variable_of({}, *relations))]
    usual = sorted((symbol for symbol in free if symbol.name in ('x', 'y', 'z')), key=str)
    names = {symbol.name for symbol in free}
    others = names - set('xyztuvw')
    if len(usual) > 1 and (others or len(usual) > len(equations)) and not names & set('tuvw'):
        if all(equation.has(*usual) and is_linear(sp.expand(equation.lhs - equation.rhs), usual) for equation in equations):
            return [symbol.name for symbol in usual]  # the other letters are parameters
    ranked = sorted((symbol.name for symbol in free), key=lambda name: (MOST_LIKELY.find(name) % 99, name))
    likely = ranked[: len(equations)]
    letters = [{symbol.name for symbol in equation.free_symbols} for equation in equations]
    if not all(there & {*likely} for there in letters):  # Q = a − bP and Q = c + dP are about P and Q
        shared = [name for name in ranked if all(name in there for there in letters)]
        given = {name for there in letters if len(there) == 1 for name in there}  # a = 3 and y = a^x are about a and y
        likely = shared if len(shared) == len(equations) else [*given, *(name for name in ranked if name not in given)][: len(equations)]
    return sorted(likely, key=lambda name: (MOST_LIKELY.find(name) % 99, name)) or ['x']


def _sides(equations, unknowns):
    """The differences of the two sides, when all are of first degree."""
    sides = [sp.expand(equation.lhs - equation.rhs) for equation, _ in equations]
    return sides if all(is_linear(side, unknowns) for side in sides) else None


def _system(links, unknowns, typed, complex_domain):
    equations = [link for link in links if isinstance(link[0], Eq)]
    bounds = [link for link in links if link not in equations]
    sides = _sides(equations, unknowns)
    if sides and not bounds and sp.Tuple(*sides).free_symbols - set(unknowns):
        return discussion(augmented_matrix(sides, unknowns), unknowns, typed)
    pairs, as_typed = [equation.args for equation, _ in equations], [whole for _, whole in equations]
    answers = solve_system(pairs, unknowns, complex_domain, as_typed)
    return system_answer(within_bounds(answers, bounds, unknowns), unknowns, typed, complex_domain)
