"""Straight lines through a point of a curve: how they are told and how they are drawn."""

from sympy import Rational

from tv_board import equal, rows
from tv_calc_lab_base import num
from tv_core import step, sym
from tv_spans import shown, tidy


def line_latex(x0, y0, m):
    """y = m·x + b, or x = x₀ when the slope is infinite."""
    if m.is_infinite:
        return f'x = {shown(x0)}'
    return f'y = {shown(m * sym("x") + tidy(y0 - m * x0))}'


def line_in_short(x0, y0, m):
    """The same, but with decimals in the place of long fractions."""
    height = tidy(y0 - m * x0) if m.is_finite else m
    if not any(number.q > 1000 for one in (m, height) for number in one.atoms(Rational)):
        return line_latex(x0, y0, m)
    return rf'y \approx {shown(m.evalf(15) * sym("x") + height.evalf(15))}'


def line_step(title, x0, y0, m, why=None):
    """From the point and the slope to the explicit equation."""
    if m.is_infinite or m == 0:
        return step(title, line_latex(x0, y0, m), f'Es {"horizontal" if m == 0 else "vertical"}.')
    through = equal(less('y', y0), rf'{factor_latex(m)}\left({less("x", x0)}\right)')
    return step(title, rows(through, line_latex(x0, y0, m)), why or 'Es la recta y − y₀ = m·(x − x₀).')


def drawn_line(x0, y0, m, label='tangente', role='tan'):
    """The fields of a plot that draw it."""
    if m.is_infinite:
        return {'vlines': [{'x': num(x0)}]}
    return {'lines': [{'m': num(m), 'b': num(y0 - m * x0), 'role': role, 'label': label}]}


def around(*places, least=3):
    """A range for a plot that holds the places with room to spare."""
    low, high = min(map(num, places)), max(map(num, places))
    margin = max(least, 0.3 * (high - low))
    return [low - margin, high + margin]


def factor_latex(value):
    """LaTeX that can stand in a product or after a minus sign."""
    return rf'\left({shown(value)}\right)' if value.is_Add or value.could_extract_minus_sign() else shown(value)


def less(latex, value):
    return f'{latex} - {factor_latex(value)}'
