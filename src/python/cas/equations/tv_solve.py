"""The operation `solve`: equations, inequalities and systems, with the way to their solutions."""

import re

import sympy as sp
from sympy import And, Eq, Symbol

from tv_board import rows
from tv_core import UserError, parse, result, split_top, sym, typed_latex, variable_of
from tv_domain import region_within_domain, within_domain
from tv_equations import solve_equation
from tv_inequalities import region_latex, region_text, solve_chain, solve_inequality
from tv_root_checks import satisfies
from tv_solutions import Unknown, Way, answer_of, equation as equation_latex, statement
from tv_systems import solve_system, system_answer

PARTS = (sp.conjugate, sp.Abs, sp.re, sp.im, sp.arg)
MOST_LIKELY = 'xyztuvwabcdmnpqrs'


def op_solve(request):
    """`expr`: one equation or inequality, or several separated by commas; `var`: the unknowns; `domain`: complex."""
    text = _without_brackets(str(request.get('expr') or ''))
    complex_domain = request.get('domain') == 'complex'
    pieces = split_top(text)
    if not pieces:
        raise UserError('Escribe una ecuación, como x^2 - 5x + 6 = 0.')
    names = [name for name in split_top(_without_brackets(str(request.get('var') or ''))) if name]
    relations = [_relation(parse(piece, {name: sym(name) for name in names})) for piece in pieces]
    if not names:
        names = _likely_unknowns(request, relations)
    # An equation typed with i has no meaning among the reals.
    complex_domain |= any(relation.has(sp.I) for relation in relations)
    if complex_domain:
        relations = [_relation(parse(piece, {name: sym(name, True) for name in names})) for piece in pieces]
    for name in names:
        variable_of({'var': name})  # refuses what is no name
    unknowns = [sym(name, complex_domain) for name in names]
    typed = typed_latex(', '.join(pieces), {name: sym(name) for name in names})
    used = set().union(*(relation.free_symbols for relation in relations))
    if any(getattr(side, 'is_Matrix', False) for relation in relations for side in relation.args):
        raise UserError('Para un sistema con matrices escribe resolver(A, b).')
    missing = [unknown for unknown in unknowns if unknown not in used]
    if missing and used:
        raise UserError(f'{missing[0]} no aparece en {"la ecuación" if len(relations) == 1 else "las ecuaciones"}.')
    equations = [relation for relation in relations if isinstance(relation, Eq)]
    others = [relation for relation in relations if not isinstance(relation, Eq)]
    if len(unknowns) > 1 or (len(equations) > 1 and not others):
        if others:
            raise UserError('Un sistema con varias incógnitas solo puede llevar ecuaciones.')
        return _system(equations, unknowns, typed, complex_domain)
    unknown = Unknown(unknowns[0], complex_domain, _counter(used))
    if complex_domain and others:
        raise UserError('Los números complejos no tienen orden: una desigualdad solo se resuelve en los reales.')
    if others:
        return _inequality(equations, others, unknown, typed, _as_typed(pieces, unknown), '(' in text)
    equation = equations[0]
    if complex_domain and equation.has(*PARTS):
        return answer_of(_by_parts(equation, unknown), unknown, typed)
    way = solve_equation(equation.lhs, equation.rhs, unknown, brackets='(' in text)
    return answer_of(within_domain(way, _as_typed(pieces, unknown), equation, unknown), unknown, typed)


def _as_typed(pieces, unknown):
    """The relations with nothing cancelled."""
    names = {unknown.symbol.name: unknown.symbol}
    return sp.Tuple(*(parse(piece, names, evaluate=False) for piece in pieces))


def _by_parts(equation, unknown):
    """An equation with conjugates, moduli or parts of z, as two real ones in z = x + iy."""
    z, x, y = unknown.symbol, sym('x'), sym('y')
    whole = sp.expand((equation.lhs - equation.rhs).subs(z, x + sp.I * y), complex=True)
    real, imaginary = (sp.simplify(part) for part in whole.as_real_imag())
    way = Way().add(
        f'Escribir {z} = x + iy',
        rows(equation_latex(real), equation_latex(imaginary)),
        'Un número complejo es 0 cuando lo son sus dos partes.',
    )
    if 0 in (real, imaginary):
        raise UserError('La cumplen infinitos puntos: es una curva del plano complejo.')
    answers = solve_system([(real, sp.S.Zero), (imaginary, sp.S.Zero)], [x, y])
    if any(len(values) < 2 for values in answers.found):
        raise UserError('La cumplen infinitos puntos: es una curva del plano complejo.')
    way.steps += answers.steps
    way.roots = [values[x] + sp.I * values[y] for values in answers.found]
    return way.add('Solución' if len(way.roots) < 2 else 'Soluciones', statement(way, unknown))


def _without_brackets(text):
    """{x + y = 3, x − y = 1} and [x, y] as plain lists."""
    text = text.strip()
    return text[1:-1] if re.fullmatch(r'\{[^{}]*\}|\[[^\[\]]*\]', text) else text


def _relation(parsed):
    if isinstance(parsed, (sp.core.relational.Relational, And)):
        return parsed
    if parsed in (sp.true, sp.false) or not isinstance(parsed, (sp.Expr, sp.MatrixBase)):
        raise UserError('Eso no es una ecuación.')
    return Eq(parsed, 0, evaluate=False)


def _likely_unknowns(request, relations):
    free = set().union(*(relation.free_symbols for relation in relations))
    equations = [relation for relation in relations if isinstance(relation, Eq)]
    if len(equations) < 2:
        return [str(variable_of({}, *relations))]
    ranked = sorted((symbol.name for symbol in free), key=lambda name: (MOST_LIKELY.find(name) % 99, name))
    return sorted(ranked[: len(equations)], key=lambda name: (MOST_LIKELY.find(name) % 99, name)) or ['x']


def _counter(used):
    """The letter that counts infinitely many solutions: n, unless the equation already has one."""
    names = {symbol.name for symbol in used}
    return Symbol(next(letter for letter in 'nkmjpq' if letter not in names), integer=True)


def _system(equations, unknowns, typed, complex_domain):
    pairs = [(equation.lhs, equation.rhs) for equation in equations]
    if len(unknowns) == 1:
        first = solve_equation(*pairs[0], Unknown(unknowns[0], complex_domain))
        unknown = Unknown(unknowns[0], complex_domain)
        first.roots = [root for root in first.roots if all(satisfies(*pair, unknown, root) for pair in pairs[1:])]
        return answer_of(first, unknown, typed)
    return system_answer(solve_system(pairs, unknowns, complex_domain), unknowns, typed, complex_domain)


def _inequality(equations, others, unknown, typed, as_typed, brackets):
    links = [link for relation in others for link in (relation.args if isinstance(relation, And) else [relation])]
    if equations:
        way = solve_equation(equations[0].lhs, equations[0].rhs, unknown)
        kept = [root for root in way.roots if all(link.subs(unknown.symbol, root) == True for link in links)]  # noqa: E712
        if kept != way.roots:
            way.roots = kept
        return answer_of(way, unknown, typed)
    if len(links) == 1:
        region = solve_inequality(links[0].lhs, links[0].rel_op, links[0].rhs, unknown, brackets)
    else:
        region = solve_chain(links, unknown)
    region = region_within_domain(region, as_typed, sp.Tuple(*links), unknown)
    said = region_latex(region, unknown)
    if region.steps[-1]['latex'] != said:
        region.add('Solución', said)
    return result(
        unknown.symbol,
        text=region_text(region, unknown),
        latex=said,
        numeric=False,
        inputLatex=typed,
        steps=region.steps,
        warnings=region.warnings,
    )
