"""Definite integrals with other letters, in the function or in the limits: for which of their values the answer holds."""

from dataclasses import dataclass

import sympy as sp
from sympy import S

from tv_board import equal
from tv_case_answers import answer_by_cases, titled
from tv_letter_cases import ANY, UNDEFINED, Undecided, discuss, function_given
from tv_core import UserError, result, simplest, spoken, step, to_latex as L, value_at
from tv_corners import WITH_CORNERS, plain_around
from tv_definite import NotReal, by_general_algorithm, leaves_the_reals, primitive_steps, tangent_poles, worked
from tv_forms import effort
from tv_integral_moves import integral
from tv_leading_terms import turning_near
from tv_limit_evidence import by_sympy
from tv_limit_values import Way
from tv_limits import limit_of
from tv_primitives import antiderivative, school_antiderivative
from tv_quadrature import settled_integral
from tv_values import exact_at, has_value

PATIENCE = 3  # seconds for each general algorithm


def definite_by_cases(f, x, a, b, asked):
    """The answer record for ∫ₐᵇ f dx."""
    if x in a.free_symbols | b.free_symbols:  # ∫₀ˣ x dx: the variable inside is another one
        inner = sp.Symbol(next(name for name in 'tuvw' if name not in map(str, f.free_symbols | {x})), real=True)
        f, x = f.subs(x, inner), inner
    question = _Integral(sp.powsimp(f, combine='exp'), x, a, b)
    if f.has(S.ImaginaryUnit):
        return _where_continuous(question, asked)
    try:
        cases, assumed = discuss(question)
    except Undecided:
        return _for_whole_exponents(question, asked) or _where_continuous(question, asked)
    steps = list(cases[0].steps)
    if cases[0].condition is not S.true and cases[0].value is not S.NaN:
        last = steps.pop() if steps else step('', equal(integral(f, x, a, b), L(cases[0].value)))
        steps.append({**last, 'title': titled(cases[0].condition)})
    return answer_by_cases(cases, assumed, asked, steps, 'La integral', 'diverge')


def _for_whole_exponents(question, asked):
    """xⁿ from −1 to 1: left of 0 it has values for whole n only. None where that does not lead to a formula."""
    f, x, a, b = question.f, question.x, question.a, question.b
    letters = question.letters
    if len(letters) != 1 or not any(part.base.has(x) and part.exp.free_symbols == letters for part in f.atoms(sp.Pow)):
        return None
    (letter,) = letters
    whole = sp.Symbol(letter.name, integer=True, nonnegative=True)
    power = f.subs(letter, whole)
    found = a.is_finite and b.is_finite and school_antiderivative(power, x, constant=False)
    if found:
        F, steps = found
        value, steps = exact_at(F, {x: b}) - exact_at(F, {x: a}), primitive_steps(F.subs(whole, letter), x, [])
    else:
        value, steps = by_general_algorithm(power, x, a, b, PATIENCE), []
    if value is None or not has_value(value):
        return None
    value = min((value, sp.simplify(value), sp.factor(value)), key=effort)
    for number in range(8):
        low, high = sorted((a, b), key=float)
        wanted = settled_integral(exact_at(f, {letter: sp.Integer(number)}), x, low, high)
        came = value_at(value.subs(whole, number), {})
        if wanted is None or came is None or abs(came - (wanted if low == a else -wanted)) > 1e-8 * max(1, abs(came)):
            return None
    value = value.subs(whole, letter)
    name = spoken(letter)
    warning = f'El resultado vale si {name} es un número entero y {name} ≥ 0.'
    barrow = step('Regla de Barrow' if found else 'Calcular la integral', equal(integral(f, x, a, b), L(value)))
    return result(value, inputLatex=asked, steps=[*steps, barrow], warnings=[warning])


def _where_continuous(question, asked):
    """Where the cases have no end, as for tan x from 0 to a: Barrow's rule, with its own condition."""
    f, x, a, b = question.f, question.x, question.a, question.b
    found = school_antiderivative(f, x, constant=False) if a.is_finite and b.is_finite else None
    if found is None or found[0].atoms(sp.tan) - f.atoms(sp.tan) or found[0].has(*WITH_CORNERS[1:]):
        names = ', '.join(sorted(map(spoken, question.letters)))
        raise UserError(f'La integral depende de {names} y no sé separar los casos: prueba con números.')
    F, steps = found
    value = simplest(exact_at(F, {x: b}) - exact_at(F, {x: a}))
    barrow = step('Regla de Barrow', equal(integral(f, x, a, b), f'F({L(b)}) - F({L(a)})', L(value)))
    warning = f'El resultado vale si la función es continua entre {spoken(a)} y {spoken(b)}'
    warning += ', y no se anula ningún denominador del resultado.' if sp.denom(sp.together(value)).free_symbols else '.'
    return result(value, inputLatex=asked, steps=[*primitive_steps(F, x, steps), barrow], warnings=[warning])


@dataclass(frozen=True)
class _Integral:
    f: sp.Expr
    x: sp.Symbol
    a: sp.Expr
    b: sp.Expr

    @property
    def letters(self):
        return sp.Tuple(self.f, self.a, self.b).free_symbols - {self.x}

    def given(self, values):
        return _Integral(
            function_given(self.f, self.x, values), self.x, exact_at(self.a, values), exact_at(self.b, values)
        )

    def turning(self):
        x, ends = self.x, (self.a, self.b)
        if self._is_senseless():
            return []
        scale, f = self.f.as_independent(x, as_Add=False)
        found = [scale if len(self.letters) == 1 else sp.denom(scale), *(part.base for part in f.atoms(sp.Pow))]
        found = [part for part in found if not part.has(x)]
        found += [end for end in ends if end.is_finite is not False and not end.is_polynomial()]
        for source in _sources(f, x):
            if sp.Tuple(source, *ends).free_symbols != {x}:
                found += _crossings(source, x, ends)
        for end, side in zip(ends, '+-'):
            if end.is_infinite or any(source.subs(x, end) == 0 for source in _sources(f, x)):
                found += turning_near(f, Way(x, end, side), S.One if end.is_infinite else S.NegativeOne)
        primitive = school_antiderivative(f, x, constant=False)
        for power in primitive[0].atoms(sp.Pow) if primitive else ():
            found += [power.base] if power.exp.is_negative and not power.base.has(x) else []
        return found

    def value(self):
        f, x = self.f, self.x
        a, b = sorted((self.a, self.b), key=float) if not self._is_senseless() else (None, None)
        if a is None or a != b and leaves_the_reals(f, x, a, b):
            return UNDEFINED
        if a == b:
            height = value_at(f, {x: float(a)})
            return S.Zero if isinstance(height, (int, float)) else ANY
        number = settled_integral(f, x, a, b, halvings=120)
        if number is not None:
            return sp.Float(number if a == self.a else -number)
        try:
            return worked(f, x, a, b, exact=False).value * (1 if a == self.a else -1)
        except NotReal:
            return UNDEFINED
        except UserError:
            raise Undecided from None

    def formula(self, sample):
        f, x, a, b = self.f, self.x, self.a, self.b
        if not self.letters:
            try:
                found = worked(f, x, a, b)
            except UserError:
                return None
            return found.value, found.steps[-1:]
        value, steps = self._by_barrow(sample)
        if value is None and not self._has_waves_below():
            value, steps = by_general_algorithm(f, x, a, b, PATIENCE), []
        if value is None:
            return None
        value = plain_around(value, sample) or value
        value = min(
            (
                sp.factor(value),
                simplest(value),
                simplest(sp.expand(value)),
                sp.Mul(*map(sp.simplify, sp.Mul.make_args(sp.factor_terms(value)))),
            ),
            key=effort,
        )
        sides = [f'F({L(b)}) - F({L(a)})'] if steps else []
        why = 'En ±∞, F es el límite de la primitiva.' if steps and (a.is_infinite or b.is_infinite) else None
        title = 'Regla de Barrow' if steps else 'Calcular la integral'
        return value, [*steps, step(title, equal(integral(f, x, a, b), *sides, L(value)), why)]

    def _by_barrow(self, sample):
        """Stretch by stretch, as they lie for the sample. The steps are those of the primitive, when one serves for all."""
        x, total = self.x, S.Zero

        def place(point):
            return float(exact_at(point, sample))

        low, high = sorted((self.a, self.b), key=place)
        zeros = {root for source in _sources(self.f, x) if source.is_polynomial(x) for root in sp.roots(source, x)}
        inside = [zero for zero in zeros if exact_at(zero, sample).is_real and place(low) < place(zero) < place(high)]
        patience = PATIENCE / 10 if self._has_waves_below() else PATIENCE
        cuts = [low, *sorted([*inside, *self._jumps(low, high)], key=place), high]
        for start, end in zip(cuts, cuts[1:]):
            middle = (max(place(start), min(place(end), 0) - 9) + min(place(end), max(place(start), 0) + 9)) / 2
            plain = plain_around(self.f, {**sample, x: middle})
            try:
                F, steps = antiderivative(self.f if plain is None else plain, x, constant=False, patience=patience)
            except UserError:
                return None, []
            top, bottom = _end_value(F, Way(x, end, '-'), sample), _end_value(F, Way(x, start, '+'), sample)
            if top is None or bottom is None:
                return None, []
            total += top - bottom
        return total if low == self.a else -total, primitive_steps(F, x, steps) if len(cuts) == 2 else []

    def _has_waves_below(self):
        """1/(a + cos x) and its like. The general algorithm only loses time with them."""
        below = sp.denom(self.f)
        return below.is_Add and below.has(sp.sin(self.x), sp.cos(self.x))

    def _jumps(self, low, high):
        """Where tan(x/2), in which a fraction of sines and cosines is integrated, has no value."""
        if not self._has_waves_below() or sp.Tuple(low, high).free_symbols or not (high - low).is_finite:
            return []
        return [point for point in tangent_poles(self.x / 2, self.x, low, high) if point not in (low, high)]

    def _is_senseless(self):
        ends = (self.a, self.b)
        return sp.Tuple(self.f, *ends).has(S.NaN, sp.zoo) or any(end.is_extended_real is False for end in ends)


def _sources(f, x):
    """The parts of f at whose zeros it breaks, turns or stops being real."""
    found = [part.base for part in f.atoms(sp.Pow) if not (part.exp.is_Integer and part.exp > 0)]
    found += [part.args[0] for part in f.atoms(sp.log, sp.Abs, sp.sign, sp.Heaviside)]
    found += [part.args[0] - part.args[1] for part in f.atoms(sp.Max, sp.Min)]
    found += [1 - part.args[0] ** 2 for part in f.atoms(sp.asin, sp.acos)]
    found += [sp.cos(part.args[0]) for part in f.atoms(sp.tan, sp.sec)]
    found += [sp.sin(part.args[0]) for part in f.atoms(sp.cot, sp.csc)]
    found += [sp.sin(sp.pi * part.args[0]) for part in f.atoms(sp.floor, sp.ceiling)]
    found += [side.lhs - side.rhs for side in f.atoms(sp.core.relational.Relational)]
    return [source for source in found if source.has(x)]


def _crossings(source, x, ends):
    """Expressions in the letters that vanish when a zero of the source enters the interval."""
    found = [source.subs(x, end) for end in ends if end.is_finite]
    if source.is_polynomial(x):
        polynomial = sp.Poly(source, x)
        return [*found, polynomial.LC(), polynomial.discriminant()]
    for wave in source.atoms(sp.sin, sp.cos):
        found += [source.subs(wave, extreme) for extreme in (1, -1)]
    return [part for part in found if not part.has(x)]


def _end_value(F, way, sample):
    """F at an end, or its limit there. What vanishes for the sample is taken to vanish: the numbers will tell."""
    if way.a.is_finite:
        value = exact_at(F, {way.x: way.a})
        if has_value(exact_at(value, sample)) and not any(part.base == 0 for part in value.atoms(sp.Pow)):
            return value
    typical = Way(way.x, exact_at(way.a, sample), way.side)
    if limit_of(exact_at(F, sample), typical) == 0:
        return S.Zero
    value, _ = by_sympy(F, way)
    return None if value is None or not has_value(exact_at(value, sample)) else value
