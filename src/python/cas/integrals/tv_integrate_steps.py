"""Integrals with their steps: the antiderivative is worked out on a board by the methods of `tv_integral_methods`."""

import sympy as sp
from sympy import Add, S

from tv_board import Board, equal, rows
from tv_core import (
    UserError,
    parse,
    result,
    same_value,
    spoken,
    step,
    steps_ending_in,
    sym,
    to_latex as L,
    typed_latex,
    variable_of,
)
from tv_definite import definite
from tv_forms import effort, join_by_function
from tv_integral_methods import moves
from tv_integral_moves import Change, integral
from tv_integral_table import always_positive, immediate

MOST_STEPS = 8
_LONGEST_STORY = 30


class NoMethod(Exception):
    """None of the methods taught in class leads on."""


def op_integrate(request):
    """∫ `expr` d`var`, between `lower` and `upper` when both are given."""
    names = {name: sym(name) for name in [str(request.get('var') or '').strip()] if name.isalpha()}
    f = parse(request.get('expr', ''), names)
    if not isinstance(f, (sp.Expr, sp.MatrixBase)):
        raise UserError('Solo se pueden integrar funciones, no ecuaciones ni condiciones.')
    x = variable_of(request, f)
    bounds = [request.get('lower'), request.get('upper')]
    has_bounds = [bound not in (None, '') for bound in bounds]
    if any(has_bounds) and not all(has_bounds):
        raise UserError('Para una integral definida hacen falta los dos límites.')
    if isinstance(f, sp.MatrixBase):
        value = f.applyfunc(lambda item: sp.integrate(item, x))
        return result(value, latex=L(value) + ' + C')
    typed = typed_latex(request['expr'], names)
    typed = rf'\left({typed}\right)' if f.is_Add else typed
    if all(has_bounds):
        a, b = (parse(bound) for bound in bounds)
        return definite(f, x, a, b, rf'\int_{{{L(a)}}}^{{{L(b)}}} {typed}\, d{L(x)}', antiderivative)
    question = rf'\int {typed}\, d{L(x)}'
    found, steps = antiderivative(f, x)
    latex = L(found) + ' + C' if found != 0 else 'C'
    return result(found, latex=latex, steps=steps_ending_in(steps, latex), inputLatex=question)


def antiderivative(f, x, constant=True):
    """An antiderivative of f with its steps, checked by differentiating it. With `constant`, the steps carry the C."""
    try:
        for brief in (False, True):
            board = Board(integral(f, x))
            found = _Story(brief).tell(board, [(S.One, f)], x, constant=constant)
            if len(board.steps) <= MOST_STEPS:
                break
        steps = _shortened(board.steps)
        tidy = join_by_function(found)
        if tidy is not None and effort(tidy) < effort(found):
            steps.append(
                step(
                    'Simplificar',
                    equal('', L(tidy) + (' + C' if constant else '')),
                    'Se reúnen los términos con la misma función.',
                )
            )
            found = tidy
        if same_value(sp.diff(found, x), f) is not False:
            return found, steps
    except NoMethod:
        pass
    return _without_school_method(f, x, constant)


class _Story:
    """Works integrals out until none is left, and writes the main line after each move."""

    def __init__(self, brief):
        self.brief = brief  # what happens beside the main line takes one step
        self.moves = 0

    def tell(self, board, pending, x, history=(), constant=False, done=S.Zero):
        """The sum of `done` and the integrals in `pending`: (factor in front, integrand)."""
        first = pending[0][1] if len(pending) == 1 else None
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
            move = moves(f, x, history)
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
        found = move.back(inner)
        if constant:
            found = found.as_independent(x, as_Add=True)[1]  # a number that appears on the way belongs to C
        self.line(
            board,
            'Deshacer el cambio',
            found,
            [],
            x,
            f'La pregunta estaba en {spoken(x)}, y la respuesta también debe estarlo.',
            constant,
        )
        return found

    def back_at_the_start(self, board, f, ratio, done, x, constant):
        whole = integral(f, x)
        scale = 1 - ratio
        board.steps.append(
            step(
                'Vuelve la integral inicial',
                equal(f'{L(scale)} {whole}', L(done)),
                'Ha vuelto la integral del principio: se pasa al otro lado, como en una ecuación.',
            )
        )
        found = sp.factor_terms(done / scale)
        board.steps.append(step('Despejar la integral', equal(whole, L(found) + (' + C' if constant else ''))))
        return found

    def line(self, board, title, done, pending, x, why, constant):
        text = L(done) if done != 0 or not pending else ''
        for factor, f in pending:
            sign = '-' if factor.could_extract_minus_sign() else '+'
            size = abs(factor) if factor.is_number else -factor if sign == '-' else factor
            part = integral(f, x) if size == 1 else f'{L(size)} {integral(f, x)}'
            text += f' {sign} {part}' if text else part if sign == '+' else f'-{part}'
        if not pending and constant:
            text += ' + C'
        board.on(title, text, why=why)


def _polynomial(f, x):
    """A product of sums that was planted along the way is multiplied out without a word."""
    return f.is_polynomial(x) and sp.degree(f, x) <= 12 and immediate(sp.expand(f), x)


def _how(steps):
    """The method of a story told in one step."""
    titles = [line['title'] for line in steps]
    for title, why in (
        ('Integración por partes', 'Sale por partes.'),
        ('Completar el cuadrado', 'Un logaritmo y un arco tangente, completando el cuadrado.'),
        ('Cambio de variable', 'Sale con un cambio de variable.'),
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
    return [step('Cambio de variable', equal(integral(f, x), L(value)), f'Con {move.told}.' if move.told else None)]


def _shortened(steps):
    """Numbers repeated parts, and joins their two preparations when the story grows too long."""
    if len(steps) > MOST_STEPS:
        joined = []
        for line in steps:
            if line['title'] == 'Hallar du y v' and joined and joined[-1]['title'] == 'Elegir u y dv':
                joined[-1] = {**joined[-1], 'latex': rows(joined[-1]['latex'], line['latex'])}
            else:
                joined.append(line)
        steps = joined
    times = [line for line in steps if line['title'] == 'Elegir u y dv']
    if len(times) > 1:
        for count, line in enumerate(times, 1):
            line['title'] += f' ({count}.ª vez)'
    told = set()
    for line in steps:
        if 'why' in line and line['why'] in told:
            del line['why']
        told.add(line.get('why'))
    return steps


SPECIAL = (
    sp.erf,
    sp.erfi,
    sp.erfc,
    sp.Si,
    sp.Ci,
    sp.Ei,
    sp.li,
    sp.Shi,
    sp.Chi,
    sp.fresnels,
    sp.fresnelc,
    sp.polylog,
    sp.expint,
    sp.uppergamma,
    sp.lowergamma,
    sp.elliptic_f,
    sp.elliptic_e,
    sp.LambertW,
    sp.gamma,
)


def _without_school_method(f, x, constant):
    found = sp.unpolarify(sp.integrate(f, x))
    if found.has(sp.Integral, S.NaN, sp.hyper, sp.meijerg, sp.exp_polar):
        raise UserError('No encontré una primitiva de esta función.')
    found = _with_bars(found, f, x)
    if same_value(sp.diff(found, x), f) is False:
        raise UserError('No encontré una primitiva que supere la comprobación.')
    formula = equal(integral(f, x), L(found) + (' + C' if constant else ''))
    if found.has(*SPECIAL):
        names = [part.func.__name__ for part in sp.preorder_traversal(found) if isinstance(part, SPECIAL)]
        told = step(
            'Sin primitiva elemental',
            formula,
            'Ninguna combinación de potencias, exponenciales, logaritmos y senos tiene esta derivada. '
            f'A la primitiva se le dio nombre propio: {names[0]}.',
        )
    else:
        told = step(
            'Sin método de clase',
            formula,
            'El resultado se obtuvo con un algoritmo general, y se comprueba derivándolo.',
        )
    return found, [told]


def _with_bars(found, f, x):
    """ln|u| where a general algorithm writes ln u."""
    barred = found.replace(
        lambda part: isinstance(part, sp.log)
        and part.has(x)
        and not always_positive(part.args[0])
        and not part.args[0].has(sp.Abs),
        lambda part: sp.log(sp.Abs(part.args[0])),
    )
    return barred if barred != found and same_value(sp.diff(barred, x), f) else found
