"""Where an equation or inequality has a meaning as it was typed: reading x²/x turns it into x, and 0 seems allowed."""

import sympy as sp
from sympy import Pow, S, log

from tv_core import UserError, to_latex as L, value_at
from tv_inequalities import region_latex, solve_inequality
from tv_root_checks import discard

WHY = 'Ahí la ecuación original no está definida.'


def within_domain(way, typed, read, unknown):
    """Takes out of a way what the typed relation does not allow. `read` is that relation, as SymPy simplified it."""
    x = unknown.symbol
    typed_conditions = _conditions(typed, x)
    everywhere = way.always == rf'{L(x)}\in \mathbb{{R}}'
    if everywhere and typed_conditions and not unknown.complex:
        region = _region(typed_conditions, unknown)
        if region is None:
            warning = 'Se cumple donde los dos lados están definidos.'
            way.warnings += [] if warning in way.warnings else [warning]
            return way
        region_said = region_latex(region, unknown)
        if region.set != S.Reals:
            way.always = '' if region.set is S.EmptySet else region_said
            way.warnings = [warning for warning in way.warnings if 'están definidos' not in warning]
            return way.add('Donde está definida', region_said, 'Fuera de ahí, algún lado no tiene valor.')
        return way
    lost = typed_conditions - _conditions(read, x)
    return discard(way, unknown, [root for root in way.roots if _breaks(lost, root, unknown)], WHY)


def region_within_domain(region, typed, read, unknown):
    """The same for an inequality."""
    lost = _conditions(typed, unknown.symbol) - _conditions(read, unknown.symbol)
    allowed = _region(lost, unknown) if lost and region.period is None else None
    if allowed is None:
        if lost:
            region.warnings.append('Vale solo donde los dos lados están definidos.')
        return region
    kept = region.set.intersect(allowed.set)
    if kept != region.set:
        region.set = kept
        said = region_latex(region, unknown)
        region.add('Quitar donde no está definida', said, 'Fuera de ahí, algún lado no tiene valor.')
    return region


def _conditions(relation, x):
    """What must hold for every part to have a value, as pairs (expression, its sign beside 0)."""
    found = set()
    for part in sp.preorder_traversal(relation):
        if not isinstance(part, (Pow, log)) or not part.args[0].has(x):
            continue
        sign = '>'
        if isinstance(part, Pow):
            exponent = part.exp.doit()
            even = exponent.is_Rational and exponent.q % 2 == 0
            if not (even or exponent.is_negative):
                continue
            sign = {(True, True): '>', (True, False): '>='}.get((bool(even), bool(exponent.is_negative)), '!=')
        inside = sp.factor_terms(sp.expand(part.args[0].doit())).as_coeff_Mul()
        if inside[1].has(x):  # 1/x·x has lost its x
            found.add((inside[1] if sign == '!=' or inside[0] > 0 else -inside[1], sign))
    return found


def _region(conditions, unknown):
    """The numbers that fulfil all conditions, or None when that is no simple set."""
    whole = None
    try:
        for inside, sign in sorted(conditions, key=str):
            region = solve_inequality(inside, sign, S.Zero, unknown)
            if region.period is not None:
                return None
            if whole is not None:
                region.set = whole.set.intersect(region.set)
            whole = region
    except UserError:
        return None
    return whole


def _breaks(conditions, root, unknown):
    """Whether a root, or every one of its family, stands where a condition fails."""
    members = [root.subs(unknown.n, count) for count in range(-4, 5)] if root.has(unknown.n) else [root]
    return bool(conditions) and all(_fails(conditions, value_at(member, {}), unknown) for member in members)


def _fails(conditions, point, unknown):
    if point is None:  # it holds letters
        return False
    for inside, sign in conditions:
        value = value_at(inside, {unknown.symbol: point})
        if value is None or (sign == '!=' or unknown.complex and sign == '>') and abs(value) < 1e-11:
            return True
        if sign != '!=' and not unknown.complex:
            if isinstance(value, complex) or value < -1e-9 or (sign == '>' and value < 1e-11):
                return True
    return False
