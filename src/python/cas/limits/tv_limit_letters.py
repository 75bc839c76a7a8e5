"""Limits of functions with other letters: for which of their values the limit is what."""

from dataclasses import dataclass
from itertools import combinations

from sympy import And, Eq, Expr, Pow, S, gamma, nan, powsimp, zoo
from sympy.functions.combinatorial.factorials import CombinatorialFunction

from tv_board import equal
from tv_case_answers import answer_by_cases, titled
from tv_letter_cases import UNDEFINED, Undecided, discuss, function_given
from tv_core import UserError, spoken, step
from tv_core import to_latex as L
from tv_leading_terms import leading_near, turning_near
from tv_limit_evidence import by_sympy, checked_limit, narrowed
from tv_limit_steps import work_out
from tv_limit_values import WAVES, Way, number_near
from tv_values import exact_at, has_value
from tv_whole_limits import takes_turns, whole_limit


def limit_by_cases(f, way, asked):
    """The answer record of a limit whose function or point holds letters."""
    question = _Limit(f, way)
    try:
        cases, assumed = discuss(question)
        if any(part.has(*WAVES) for part in turning_near(f, way)) and not all(has_value(case.value) for case in cases):
            raise Undecided  # the exceptions have no end
    except Undecided:
        names = ', '.join(sorted(map(spoken, question.letters)))
        raise UserError(f'El límite depende de {names} y no sé separar los casos: prueba con números.') from None
    first = cases[0]
    steps = list(first.steps)
    if first.condition is not S.true and steps:
        steps[0] = {**steps[0], 'title': titled(first.condition)}
    if any(isinstance(part, Eq) for part in And.make_args(first.condition)) or not steps:
        steps = _leading_step(f, way) + steps
    if first.value is nan and first.condition is S.true:
        steps = work_out(f, way)[1]
    return answer_by_cases(cases, assumed, asked, steps, 'El límite', 'no existe')


def _leading_step(f, way):
    lead = leading_near(f, way)
    if lead is None or not lead.has(way.x):
        return []
    why = 'Es el término que manda, salvo que su coeficiente sea 0. De ese coeficiente salen los casos.'
    return [step('Término dominante', equal(L(f), L(lead), sign=r'\sim'), why)]


@dataclass(frozen=True)
class _Limit:
    f: Expr
    way: Way

    @property
    def letters(self):
        return (self.f.free_symbols | self.way.a.free_symbols) - {self.way.x}

    @property
    def is_whole(self):
        """Whether the variable counts, as that of a sequence: (−1/2)ⁿ has a value then."""
        return self.way.a is S.Infinity and self.way.x.name in 'nkm'

    def given(self, values):
        f = exact_at(self.f, values) if self.is_whole else function_given(self.f, self.way.x, values)
        f = f.replace(lambda part: part.is_Pow and part.base == 0, lambda _: S.Zero)
        return _Limit(f, Way(self.way.x, exact_at(self.way.a, values), self.way.side))

    def turning(self):
        if self._is_senseless():
            return []
        if any(part.has(self.way.x) and part.free_symbols & self.letters for part in self.f.atoms(CombinatorialFunction, gamma)):
            raise Undecided  # (n + a)!/n! grows like nᵃ
        found = [part for part in turning_near(self.f, self.way) if not part.has(*WAVES)]
        if not self.is_whole:
            return found
        x = self.way.x
        bases = {S.One, *(part.base for part in self.f.atoms(Pow) if part.exp.has(x) and not part.base.has(x))}
        return found + [base + other for base, other in combinations(bases, 2)]  # (−2)ⁿ is as large as 2ⁿ

    def value(self):
        way = None if self._is_senseless() else narrowed(self.f, self.way)[0]
        if way and self.is_whole and takes_turns(self.f, way.x):
            value = whole_limit(self.f, way)[0]
            if value is None:
                raise Undecided
            return value
        bases = [part.base for part in self.f.atoms(Pow) if part.exp.has(self.way.x)]
        if way is None or any((number_near(base, way, way.sides[-1], 6) or 0) < 0 for base in bases):
            return UNDEFINED
        value, _ = checked_limit(self.f, way)
        if value is None:
            raise Undecided
        return value

    def formula(self, sample):
        typical = self.given(sample)
        way = self.way.only(narrowed(typical.f, typical.way)[0].side)
        for method in (work_out, by_sympy):
            value, steps = method(self.f, way)
            if value is not None and has_value(value):
                return powsimp(value), steps
        return None

    def _is_senseless(self):
        return self.f.has(nan, zoo) or self.way.a.is_extended_real is False
