"""The relations of a question, and the numbers that fulfil those with one unknown."""

import sympy as sp
from sympy import And, Eq, Symbol

from tv_core import UserError, parse, sym
from tv_inequalities import solve_chain, solve_inequality
from tv_measure import difference
from tv_names import power
from tv_real_solutions import real_solutions


def relations_of(pieces, unknowns, complex_domain=False):
    """What some typed texts say; an expression alone is to be 0."""
    names = {name: sym(name, complex_domain) for name in unknowns}
    return [relation_of(parse(piece, names)) for piece in pieces]


def relation_of(parsed):
    if isinstance(parsed, (sp.core.relational.Relational, And)):
        return parsed
    if parsed in (sp.true, sp.false) or not isinstance(parsed, (sp.Expr, sp.MatrixBase)):
        raise UserError('Eso no es una ecuación. Para guardar algo con un nombre, escribe := en lugar de =.')
    return Eq(parsed, 0, evaluate=False)


def links_of(pieces, unknowns):
    """Each relation of two sides, with their difference as it was typed; 0 < x < 5 is two."""
    names = {unknown.name: unknown for unknown in unknowns}
    links = []
    for piece in pieces:
        whole = relation_of(parse(piece, names, evaluate=False))
        read = relation_of(parse(piece, names))
        if isinstance(whole, And):
            links += [
                (link.func(*map(_worked_out, link.args), evaluate=False), difference(*link.args)) for link in whole.args
            ]
        else:
            links.append((read, difference(*whole.args)))
    return links


def solve_links(links, unknown, brackets=False):
    """A Way to single numbers, or a Region, that fulfil all of them. They hold no other letters."""
    equations = [link for link in links if isinstance(link[0], Eq)]
    if equations:
        others = [link for link in links if link is not equations[0]]
        return real_solutions(*equations[0], others, unknown, brackets)
    if len(links) > 1:
        return solve_chain(links, unknown)
    relation, as_typed = links[0]
    return solve_inequality(relation.lhs, relation.rel_op, relation.rhs, unknown, as_typed, brackets)


def _worked_out(side):
    """A side as reading would have left it."""
    parts = [_worked_out(part) for part in side.args]
    return side if not parts else power(*parts) if side.is_Pow else side.func(*parts)


def counter_beside(used):
    """The letter that counts infinitely many solutions: n, unless the equation already has one."""
    names = {symbol.name for symbol in used}
    return Symbol(next(letter for letter in 'nkmjpq' if letter not in names), integer=True)
