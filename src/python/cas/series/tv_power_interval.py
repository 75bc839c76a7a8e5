"""The operation `power_series`: for which x a series Σ aₙ(x) in powers of (x − a) converges, ends included."""

from dataclasses import dataclass
from functools import lru_cache

import sympy as sp
from sympy import Abs, Mul, S

from tv_core import UserError, parse, result, simplest, spoken, step, sym
from tv_core import to_latex as L
from tv_limit_values import CONSTANT, POWER, Open, compare_rates, growth
from tv_patience import within

PATIENCE = 3  # seconds for one limit
NOT_KNOWN = 'No pude decidir dónde converge esta serie de potencias.'
PLAIN = (sp.log, sp.exp, sp.factorial, sp.gamma, sp.binomial)  # no terms of these go up and down for ever
n, u = sp.Symbol('n', integer=True, positive=True), sp.Symbol('u', positive=True)
x = sym('x')


def op_power_series(request):
    """`expr` is the term in n and x, `lower` the first n."""
    term = parse(request.get('expr')).subs(sym('n'), n)
    centre = _centre(term)
    size = _parted(term.subs(x, centre + u))[1]
    if any(part.has(u) and part.as_base_exp()[0] != u for part in Mul.make_args(sp.expand_power_base(size))):
        raise UserError(NOT_KNOWN)  # a sum of several series
    growth = _limit(_pace(size))
    distance = L(Abs(x - centre))
    why = 'Donde el límite es menor que 1 la serie converge, y donde es mayor diverge.'
    said = r'\infty' if growth is sp.oo else L(growth.subs(u, Abs(x - centre)))
    steps = [step('Criterio del cociente', rf'\lim_{{n\to\infty}}\left|\frac{{a_{{n+1}}}}{{a_n}}\right| = {said}', why)]
    if growth == 0:
        return _answer(steps, r'x\in\mathbb{R}', 'x ∈ ℝ', 'El límite es 0 para todo x: R = ∞.')
    if growth is sp.oo:
        return _answer(steps, f'x = {L(centre)}', f'x = {spoken(centre)}', 'Solo converge en su centro: R = 0.')
    scale, power = growth.as_independent(u, as_Add=False)
    radius = simplest(scale ** (-1 / power.as_base_exp()[1]))
    if not radius.is_positive:
        raise UserError(NOT_KNOWN)
    steps.append(step('Radio de convergencia', rf'{distance} < {L(radius)} \;\Rightarrow\; R = {L(radius)}'))
    ends = [_End.of(term, simplest(centre + side * radius)) for side in (-1, 1)]
    for end in ends:
        word = {True: 'converge', False: 'diverge', None: 'sin decidir'}[end.converges]
        sum_ = rf'\sum_{{n={L(parse(request.get("lower") or "1"))}}}^{{\infty}} {L(end.term)}'
        steps.append(step(f'Extremo x = {spoken(end.at)}', rf'{sum_}\ \text{{{word}}}', end.why))
    left, right = ends
    signs = [r'\le' if end.converges else '<' for end in ends]
    latex = f'{L(left.at)} {signs[0]} x {signs[1]} {L(right.at)}'
    text = f'{spoken(left.at)} {signs[0]} x {signs[1]} {spoken(right.at)}'.replace(r'\le', '≤')
    open_ends = [spoken(end.at) for end in ends if end.converges is None]
    warnings = [f'No pude decidir si converge en x = {" y en x = ".join(open_ends)}.'] if open_ends else []
    return _answer(steps, latex, text, None, warnings)


def _answer(steps, latex, text, why, warnings=()):
    steps.append(step('Intervalo de convergencia', latex, why))
    return result(S.NaN, text=text, latex=latex, numeric=False, steps=steps, warnings=list(warnings))


@dataclass(frozen=True)
class _End:
    at: sp.Expr
    term: sp.Expr
    converges: bool | None
    why: str | None

    @classmethod
    def of(cls, term, at):
        """By comparison and Leibniz's test: the sizes are made of powers, logarithms and factorials, and end up monotonous."""
        turns, size = _parted(term.subs(x, at))
        plain = simplest(turns * size)
        rates = _rates(size)
        if rates is None:
            return cls(at, plain, None, None)
        if compare_rates(rates, CONSTANT) >= 0:
            return cls(at, plain, False, 'Los términos no tienden a 0.')
        if compare_rates(rates[: POWER + 1], _rates(1 / n)[: POWER + 1]) < 0:
            return cls(at, plain, True, 'Los términos decrecen más deprisa que 1/n^p con un p > 1.')
        if turns.subs(n, 1) == -turns.subs(n, 2):
            return cls(at, plain, True, 'Es alternada, y el tamaño de los términos decrece hacia 0 (Leibniz).')
        if compare_rates(rates, _rates(1 / (n * sp.log(n)))) < 0:
            return cls(at, plain, True, 'Los términos decrecen como 1/(n·(ln n)^p) con un p > 1.')
        return cls(at, plain, False, 'Los términos no decrecen más deprisa que 1/(n·ln n), y Σ 1/(n·ln n) diverge.')


@lru_cache(4)  # both ends have the same sizes
def _rates(size):
    """How fast the terms grow; None when that is not known."""
    letter = sp.Symbol('n', real=True)
    try:
        if (rates := growth(sp.expand_power_base(size.xreplace({n: letter})), letter)) is not None:
            return rates
        speed = within(PATIENCE, lambda: _limit(n * (1 - _pace(size))))  # Raabe's test, for √(n + 1) − √n
        return growth(letter**-speed, letter) if speed and speed.is_finite and speed != 1 else None
    except (Open, UserError):
        return None


def _centre(term):
    """Where the powers vanish whose exponent grows with n."""
    if term.free_symbols != {x, n} or any(not isinstance(part, PLAIN) for part in term.atoms(sp.Function)):
        raise UserError(NOT_KNOWN)
    bases = {power.base for power in term.atoms(sp.Pow) if power.base.has(x) and power.exp.has(n)}
    centres = {-base.coeff(x, 0) / base.coeff(x, 1) for base in map(sp.expand, bases) if _is_line(base)}
    if len(centres) != 1 or not all(map(_is_line, bases)):
        raise UserError(NOT_KNOWN)
    return centres.pop()


def _is_line(base):
    return base.is_polynomial(x) and sp.degree(base, x) == 1


def _parted(term):
    """(its sign, its size) for whole n: (−1)ⁿ/n is (−1)ⁿ and 1/n."""
    turns, size = S.One, S.One
    for part in Mul.make_args(sp.powsimp(sp.expand_power_base(term, force=True))):
        base, power = part.as_base_exp()
        if base.is_negative:
            turns *= S.NegativeOne**power
            part = (-base) ** power
        size *= part
    if len({sp.sign(size.subs({n: far, u: 1}).evalf()) for far in (40, 41, 42, 43)}) > 1 or any(
        power.base.is_negative and power.exp.has(n) for power in size.atoms(sp.Pow)
    ):
        raise UserError(NOT_KNOWN)  # a sign inside a sum or a binomial, as in 1/(√n + (−1)ⁿ)
    return sp.powsimp(turns), size


def _pace(size):
    return sp.simplify(sp.combsimp(sp.powsimp(size.subs(n, n + 1) / size)))


def _limit(expression):
    found = within(PATIENCE, lambda: sp.limit(expression, n, sp.oo))
    if found is None or found.has(n, sp.Limit, sp.AccumBounds, S.NaN):
        raise UserError(NOT_KNOWN)
    return found
