"""What the tools for several variables share: reading, writing, and where a formula is defined and smooth."""

import sympy as sp

from tv_core import UserError, parse, sym, to_latex as L, value_at
from tv_values import exact_at, has_value


def symbols_of(names):
    return [sym(name) for name in names]


def read(text, variables=()):
    found = parse(str(text), {variable.name: variable for variable in variables})
    if not isinstance(found, sp.Expr) or found.is_Matrix or not has_value(found) or found.has(sp.I):
        raise UserError(f'«{text}» no tiene un valor real.')
    return found


def tuple_latex(entries):
    return r'\left(' + r',\ '.join(entry if isinstance(entry, str) else L(entry) for entry in entries) + r'\right)'


def bracketed(expression):
    needs = expression.is_Add or expression.could_extract_minus_sign()
    return rf'\left({L(expression)}\right)' if needs else L(expression)


def real_at(expression, at):
    """The exact value at a point, or None where it has no real one."""
    value = exact_at(expression, at)
    return value if has_value(value) and isinstance(value_at(value, {}), (int, float)) else None


def conditions(f):
    """(expression, relation to 0) for all that must hold where f is defined; the relations are those of `HOLDS`."""
    found = []
    for part in sp.preorder_traversal(f):
        if part.is_Pow and not part.exp.is_Rational:
            found.append((part.base, '>'))
        elif part.is_Pow and part.exp.q % 2 == 0:
            found.append((part.base, '>' if part.exp < 0 else r'\ge'))
        elif part.is_Pow and part.exp < 0:
            found.append((part.base, r'\ne'))
        elif type(part) in _DOMAINS:
            found.append(_DOMAINS[type(part)](*part.args))
    found = [(u, r'\ne' if relation == '>' and u.is_nonnegative else relation) for u, relation in found]
    return [(u, relation) for u, relation in dict.fromkeys(found) if u.free_symbols and not HOLDS[relation](u)]


HOLDS = {'>': lambda u: u.is_positive, r'\ge': lambda u: u.is_nonnegative, r'\ne': lambda u: u.is_nonzero}


def is_elementary(f):
    """Whether it is made of functions that are continuous wherever their `conditions` hold."""
    return all(type(part) in _CONTINUOUS or not part.free_symbols for part in f.atoms(sp.Function, sp.Max, sp.Min))


def is_continuous_at(f, at):
    """True only when it is sure; on the edge of the domain, continuity within it."""
    if not is_elementary(f):
        return False
    values = [(real_at(u, at), relation) for u, relation in conditions(f)]
    return all(value is not None and HOLDS[relation](value) for value, relation in values) and real_at(f, at) is not None


def rough_places(f):
    """Expressions at whose zeros f may have no derivatives."""
    places = [u for u, _ in conditions(f)]
    places += [part.base for part in f.atoms(sp.Pow) if not part.exp.is_Integer]
    places += [part.args[0] for part in f.atoms(sp.Abs, sp.sign, sp.Heaviside)]
    places += [sp.sin(sp.pi * part.args[0]) for part in f.atoms(sp.floor, sp.ceiling)]
    places += [part.args[0] - part.args[1] for part in f.atoms(sp.Max, sp.Min)]
    places += [part.lhs - part.rhs for part in f.atoms(sp.core.relational.Relational)]
    places += [sp.sqrt(x**2 + y**2) + x for y, x in (part.args for part in f.atoms(sp.atan2))]  # its cut
    return [u for u in dict.fromkeys(places) if u.free_symbols and not u.is_nonzero]


def is_smooth_at(f, at):
    values = [real_at(u, at) for u in rough_places(f)]
    return real_at(f, at) is not None and all(value is not None and value.is_nonzero for value in values)


_DOMAINS = {
    sp.log: lambda u, *_: (u, '>'),
    sp.tan: lambda u: (sp.cos(u), r'\ne'),
    sp.sec: lambda u: (sp.cos(u), r'\ne'),
    sp.cot: lambda u: (sp.sin(u), r'\ne'),
    sp.csc: lambda u: (sp.sin(u), r'\ne'),
    sp.asin: lambda u: (1 - u**2, r'\ge'),
    sp.acos: lambda u: (1 - u**2, r'\ge'),
    sp.acosh: lambda u: (u - 1, r'\ge'),
    sp.atanh: lambda u: (1 - u**2, '>'),
    sp.coth: lambda u: (u, r'\ne'),
    sp.csch: lambda u: (u, r'\ne'),
}
_CONTINUOUS = {*_DOMAINS, sp.exp, sp.sin, sp.cos, sp.atan, sp.sinh, sp.cosh, sp.tanh, sp.asinh, sp.erf, sp.Abs, sp.Max, sp.Min}
