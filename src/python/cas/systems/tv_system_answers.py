"""What solving a system gives, and how it is written."""

from dataclasses import dataclass, field

import sympy as sp

from tv_board import LINE, rows, width
from tv_core import decimal, result, step, to_latex as L, to_text
from tv_solutions import equation, in_reading_order, listed
from tv_values import decimal_value


@dataclass
class Answers:
    """The steps of a system, and its solutions: one dictionary for each."""

    steps: list = field(default_factory=list)
    found: list = field(default_factory=list)
    warnings: list = field(default_factory=list)

    def add(self, title, latex, why=None):
        self.steps.append(step(title, latex, why))
        return self


def system_answer(answers, unknowns, typed, complex_domain=False):
    said = system_latex(answers, unknowns, complex_domain)
    if not answers.steps or answers.steps[-1]['latex'] != said:
        answers.add('Solución' if len(answers.found) < 2 else 'Soluciones', said)
    texts = [solution_text(values, unknowns) for values in answers.found]
    free = [str(unknown) for unknown in unknowns if any(unknown not in values for values in answers.found)]
    endless = [f'Hay infinitas soluciones, una para cada valor de {listed(free)}.'] if free else []
    return result(
        sp.Tuple(),
        text=texts[0] if len(texts) == 1 else '{' + ', '.join(f'({one[1:-1]})' for one in texts) + '}',
        latex=said,
        numeric=_decimals(answers, unknowns),
        inputLatex=typed,
        steps=answers.steps,
        warnings=list(dict.fromkeys([*endless, *answers.warnings])),
    )


def system_latex(answers, unknowns, complex_domain=False):
    if not answers.found:
        return r'\text{Sin solución en }' + (r'\mathbb{C}' if complex_domain else r'\mathbb{R}')
    lines = []
    for values in answers.found:
        if lines:
            lines[-1] += r'\quad\text{o}'
        lines += solution_lines(values, unknowns, [] if values else unknowns)
    counters = counters_in(*answers.found)
    return rows(*lines, *([','.join(map(L, counters)) + r'\in\mathbb{Z}'] if counters else []))


def counters_in(*solutions):
    """The letters that stand for any integer in solutions that repeat."""
    letters = sp.Tuple(*(value for values in solutions for value in values.values())).free_symbols
    return sorted((letter for letter in letters if letter.is_integer), key=str)


def solution_lines(values, unknowns, free=()):
    """One solution in the lines that a phone needs; `free` unknowns are said to be any number."""
    parts = [_shown(unknown, values[unknown]) for unknown in unknowns if unknown in values]
    if free:
        parts.append(','.join(map(L, free)) + r'\in\mathbb{R}')
    line = r',\quad '.join(parts)
    return [line] if width(line) <= LINE else [*(part + ',' for part in parts[:-1]), parts[-1]]


def solution_text(values, unknowns):
    return (
        '{'
        + ', '.join(
            f'{unknown} = {in_reading_order(values[unknown], to_text)}' for unknown in unknowns if unknown in values
        )
        + '}'
    )


def braced(lines):
    return r'\begin{cases}' + r'\\ '.join(lines) + r'\end{cases}'


def ordered_system(sides, unknowns):
    """The equations side = 0, each with its number on the right."""
    constants = [side.as_independent(*unknowns, as_Add=True)[0] for side in sides]
    return braced(equation(side - constant, -constant) for side, constant in zip(sides, constants))


def _shown(unknown, value):
    return (
        rf'{L(unknown)} \approx {L(value)}' if value.has(sp.Float) else f'{L(unknown)} = {in_reading_order(value, L)}'
    )


def _decimals(answers, unknowns):
    if len(answers.found) != 1:
        return False
    values = [answers.found[0].get(unknown) for unknown in unknowns]
    if any(value is None or value.free_symbols or value.has(sp.Float) for value in values) or all(
        value.is_Integer for value in values
    ):
        return False
    return ', '.join(f'{unknown} = {decimal(decimal_value(value))}' for unknown, value in zip(unknowns, values))
