"""An antiderivative worked out on a board by the methods of `tv_integral_methods`."""

from itertools import islice

import sympy as sp
from sympy import Add, S

from tv_board import Board, equal, rows
from tv_core import spoken, step, to_latex as L
from tv_forms import effort, join_by_function, log_of_power
from tv_integral_methods import moves
from tv_integral_moves import (
    BY_PARTS,
    CHOOSE_PARTS,
    COMPLETE_SQUARE,
    FIND_PARTS,
    NEW_VARIABLE,
    Change,
    bracketed,
    integral,
)
from tv_integral_table import immediate

MOST_STEPS = 8
BACK_AT_THE_START = 'Vuelve la integral inicial'
UNDO_CHANGE = 'Deshacer el cambio'
_LONGEST_STORY = 30


class NoMethod(Exception):
    """None of the methods taught in class leads on."""


def told(f, x, constant, passed_over=0):
    """An antiderivative, unchecked, with its steps. The first move is the first that fits after `passed_over` others."""
    for brief in (False, True):
        board = Board(integral(f, x))
        found = _Story(brief, passed_over).tell(board, [(S.One, f)], x, constant=constant)
        if len(board.steps) <= MOST_STEPS:
            break
    steps = _shortened(board.steps)
    tidy = join_by_function(found)
    if tidy is not None and effort(tidy) < effort(found):
        formula = equal('', L(tidy) + (' + C' if constant else ''))
        return tidy, [*steps, step('Simplificar', formula, 'Se reúnen los términos con la misma función.')]
    return found, steps


class _Story:
    """Works integrals out until none is left, and writes the main line after each move."""

    def __init__(self, brief, passed_over):
        self.passed_over = passed_over
        self.brief = brief  # what happens beside the main line takes one step
        self.moves = 0

    def tell(self, board, pending, x, history=(), constant=False, done=S.Zero):
        """The sum of `done` and the integrals in `pending`: (factor in front, integrand)."""
        first = pending[0][0] * pending[0][1] if len(pending) == 1 else None
        while True:
            self.moves += 1
            if self.moves > _LONGEST_STORY:
                raise NoMethod
            entries = [immediate(factor * f, x) or (history and _polynomial(factor * f, x)) for factor, f in pending]
            if all(entries):
                total = done + Add(*(entry.value for entry in entries))
                self.line(
                    board,
                    _immediate_title(pending, x),
                    total,
                    [],
                    x,
                    _immediate_reason(entries, constant, done),
                    constant,
                )
                return total
            if len(pending) > 1:
                return self.one_by_one(board, pending, entries, x, history, constant, done)
            factor, f = pending[0]
            move = next(islice(moves(f, x, history), self.passed_over, None), None)
            self.passed_over = 0
            if move is None:
                raise NoMethod
            if isinstance(move, Change):
                return self.change(board, factor, f, move, x, history, constant, done)
            history = (*history, move.method)
            board.steps += move.aside
            done += factor * move.done
            pending = [(factor * scale, g) for scale, g in move.rest]
            self.line(board, move.title, done, pending, x, move.why, constant)
            if not pending:
                return done
            if history.count('parts') >= 2 and first is not None and len(pending) == 1:
                ratio = pending[0][0] * pending[0][1] / first
                if not ratio.has(x) and ratio != 1:
                    return self.back_at_the_start(board, first, ratio, done, x, constant)

    def one_by_one(self, board, pending, entries, x, history, constant, done):
        total = done
        for (factor, f), entry in zip(pending, entries):
            if entry:
                total += entry.value
                continue
            part = Board(integral(f, x))
            value = self.tell(part, [(S.One, f)], x, history)
            total += factor * value
            board.steps += (
                [step('Integral de una parte', equal(integral(f, x), L(value)), _how(part.steps))]
                if self.brief
                else part.steps
            )
        self.line(board, 'Sumar las partes', total, [], x, '', constant)
        return total

    def change(self, board, factor, f, move, x, history, constant, done):
        pending = [(factor * move.factor, move.integrand)]
        history = (*history, move.method)
        if done != 0:
            part = Board(integral(f, x))
            value = factor * self.change(part, S.One, f, move, x, history, False, S.Zero)
            board.steps += _in_one_step(part.steps, move, f, x, value / factor)
            self.line(board, 'Reunir', done + value, [], x, '', constant)
            return done + value
        board.steps += move.aside
        self.line(board, move.title, S.Zero, pending, move.u, move.why, constant)
        inner = self.tell(board, pending, move.u, history, constant)
        found = _without_jumps(move.back(inner)).replace(sp.log, lambda argument: log_of_power(sp.log(argument)))
        if constant:
            found = found.as_independent(x, as_Add=True)[1]  # a number that appears on the way belongs to C
        self.line(
            board,
            UNDO_CHANGE,
            found,
            [],
            x,
            f'Antes del cambio la integral estaba en {spoken(x)}, y el resultado también debe estarlo.',
            constant,
        )
        return found

    def back_at_the_start(self, board, f, ratio, done, x, constant):
        whole = integral(f, x)
        scale = 1 - ratio
        board.steps.append(
            step(
                BACK_AT_THE_START,
                equal(f'{bracketed(scale)} {whole}', L(done)),
                'Ha vuelto la integral del principio: se pasa al otro lado, como en una ecuación.',
            )
        )
        found = sp.factor_terms(sp.together(done) / sp.together(scale))
        board.steps.append(step('Despejar la integral', equal(whole, L(found) + (' + C' if constant else ''))))
        return found

    def line(self, board, title, done, pending, x, why, constant):
        text = L(done) if done != 0 or not pending else ''
        for factor, f in pending:
            sign = '-' if factor.could_extract_minus_sign() else '+'
            size = abs(factor) if factor.is_number else -factor if sign == '-' else factor
            part = integral(f, x) if size == 1 else f'{bracketed(size)} {integral(f, x)}'
            text += f' {sign} {part}' if text else part if sign == '+' else f'-{part}'
        if not pending and constant:
            text += ' + C'
        board.on(title, text, why=why)


def _without_jumps(found):
    """With x for arctan(tan x), which jumps where the integrand does not; its logarithms then take sines and cosines."""
    angles = {part.args[0].args[0] for part in found.atoms(sp.atan) if isinstance(part.args[0], sp.tan)}
    if len(angles) != 1:
        return found
    angle, t = angles.pop(), sp.Dummy('t', real=True)
    plain = found.subs(sp.atan(sp.tan(angle)), angle)

    def in_waves(argument):
        inside = (argument.args[0] if isinstance(argument, sp.Abs) else argument).subs(sp.tan(angle), t)
        if inside.has(angle) or not inside.is_polynomial(t):
            return sp.log(argument)
        degree, cosine = sp.degree(inside, t), sp.cos(angle)
        waves = sp.expand(inside.subs(t, sp.sin(angle) / cosine) * cosine**degree)
        waves = min(waves, sp.expand(waves.subs(sp.sin(angle) ** 2, 1 - cosine**2)), key=effort)
        return sp.log(sp.Abs(waves)) - degree * sp.log(sp.Abs(cosine))

    return min(plain, sp.expand(plain.replace(sp.log, in_waves)), key=effort)


def _polynomial(f, x):
    """A product of sums that was planted along the way is multiplied out without a word."""
    return f.is_polynomial(x) and sp.degree(f, x) <= 12 and immediate(sp.expand(f), x)


def _how(steps):
    """The method of a story told in one step."""
    titles = [line['title'] for line in steps]
    for title, why in (
        (BY_PARTS, 'Sale por partes.'),
        (COMPLETE_SQUARE, 'Un logaritmo y un arco tangente, completando el cuadrado.'),
        (NEW_VARIABLE, 'Sale con un cambio de variable.'),
    ):
        if title in titles:
            return why
    return None


def _immediate_title(pending, x):
    if len(pending) > 1:
        return 'Integrales inmediatas'
    f = pending[0][1]
    return 'Integrar el polinomio' if f.is_polynomial(x) and (f.is_Add or not immediate(f, x)) else 'Integral inmediata'


def _immediate_reason(entries, constant, done):
    reasons = [entry.why for entry in entries if entry.why]
    reason = reasons[0] if reasons else ''
    if constant and done != 0:
        reason = reason or 'La C aparece al desaparecer la última integral.'
    elif constant and len(entries) > 1 and len(reason) < 90:
        reason = f'{reason} Las constantes se reúnen en una sola C.'.strip()
    return reason


def _in_one_step(steps, move, f, x, value):
    """A change of variable beside the main line is told in one step when nothing else happens in it."""
    if len(steps) > 4:
        return steps
    return [step(NEW_VARIABLE, equal(integral(f, x), L(value)), f'Con {move.told}.' if move.told else None)]


def _shortened(steps):
    """Numbers repeated parts, and joins their two preparations, and changes undone in a row, when the story grows too long."""
    if len(steps) > MOST_STEPS:
        joined = []
        for line in steps:
            if line['title'] == FIND_PARTS and joined and joined[-1]['title'] == CHOOSE_PARTS:
                joined[-1] = {**joined[-1], 'latex': rows(joined[-1]['latex'], line['latex'])}
            elif line['title'] == UNDO_CHANGE and joined[-1]['title'] == line['title']:
                joined[-1] = line
            else:
                joined.append(line)
        steps = joined
    times = [line for line in steps if line['title'] == CHOOSE_PARTS]
    if len(times) > 1:
        for count, line in enumerate(times, 1):
            line['title'] += f' ({count}.ª vez)'
    told = set()
    for line in steps:
        if 'why' in line and line['why'] in told:
            del line['why']
        told.add(line.get('why'))
    return steps
