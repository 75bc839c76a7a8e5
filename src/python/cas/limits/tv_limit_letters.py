"""Limits of functions with other letters: for which of their values the limit is what."""

from dataclasses import dataclass
from itertools import combinations

from sympy import And, Eq, Expr, Pow, Rational, S, gamma, nan, powsimp, zoo
from sympy.functions.combinatorial.factorials import CombinatorialFunction

from tv_board import equal
from tv_case_answers import answer_by_cases, titled
from tv_letter_cases import UNDEFINED, Undecided, discuss, function_given
from tv_core import UserError, spoken, step
from tv_core import to_latex as L
from tv_leading_terms import leading_near, turning_near
from tv_limit_evidence import by_sympy, checked_limit, narrowed, only_one_side
from tv_limit_steps import work_out
from tv_limit_values import WAVES, Way, has_values, number_near, on_one_piece
from tv_solutions import listed
from tv_values import exact_at, has_value
from tv_whole_limits import takes_turns, whole_limit


def limit_by_cases(f, way, asked):
    """The answer record of a limit whose function or point holds letters."""
    question = _Limit(on_one_piece(f, way) or f, way)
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
    reply = answer_by_cases(cases, assumed, asked, steps, 'El límite', 'no existe')
    return {**reply, 'warnings': [*reply['warnings'], *_which_side(question, cases)]}


def _which_side(question, cases):
    """The remark that a limit is that of one side. Left of 0, xⁿ has values for some n only, and they may be negative."""
    way, letters = question.way, sorted(question.letters, key=str)
    if way.side != '+-':
        return []
    tried = [question.given({letter: S(number + at) for at, letter in enumerate(letters)}) for number in TRIED]
    sides = {tuple(side for side in way.sides if has_values(one.f, one.way, side)) for one in tried if not one.is_senseless}
    sides.discard(())
    if len(sides) == 1 and len(*sides) == 1:
        return [only_one_side(way, *sides.pop())]
    if sides != {('+',), ('-', '+')} or not any(case.value.is_infinite for case in cases):
        return []
    in_exponents = {letter for part in question.f.atoms(Pow) for letter in part.exp.free_symbols & question.letters}
    names = listed([spoken(letter) for letter in sorted(in_exponents or letters, key=str)])
    return [f'Es el límite por la derecha; por la izquierda depende de {names}.']


def _leading_step(f, way):
    lead = leading_near(f, way)
    if lead is None or not lead.has(way.x):
        return []
    why = 'Es el término que manda, salvo que su coeficiente sea 0. De ese coeficiente salen los casos.'
    return [step('Término dominante', equal(L(f), L(lead), sign=r'\sim'), why)]


# Whole numbers, odd and even ones, and some between them.
TRIED = (1, 2, -1, -2, 3, -3, Rational(5, 4), Rational(-5, 4), Rational(13, 4))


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
        if self.is_senseless:
            return []
        if any(part.has(self.way.x) and part.free_symbols & self.letters for part in self.f.atoms(CombinatorialFunction, gamma)):
            raise Undecided  # (n + a)!/n! grows like nᵃ
        found = [part for part in self._turning_on_pieces() if not part.has(*WAVES)]
        if not self.is_whole:
            return found
        x = self.way.x
        bases = {S.One, *(part.base for part in self.f.atoms(Pow) if part.exp.has(x) and not part.base.has(x))}
        return found + [base + other for base, other in combinations(bases, 2)]  # (−2)ⁿ is as large as 2ⁿ

    def _turning_on_pieces(self):
        """Where two pieces meet at the goal, how far apart they end tells, too: if that is 0, there is a limit."""
        if on_one_piece(self.f, self.way) == self.f:
            return turning_near(self.f, self.way)
        ways = [self.way.only(side) for side in self.way.sides]
        pieces = [on_one_piece(self.f, way) or self.f for way in ways]
        ends = [work_out(piece, way)[0] for piece, way in zip(pieces, ways)]
        gap = [ends[0] - ends[-1]] if all(end is not None and has_value(end) for end in ends) else []
        return [part for piece, way in zip(pieces, ways) for part in turning_near(piece, way)] + gap

    def value(self):
        way = None if self.is_senseless else narrowed(self.f, self.way)[0]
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

    @property
    def is_senseless(self):
        return self.f.has(nan, zoo) or self.way.a.is_extended_real is False
