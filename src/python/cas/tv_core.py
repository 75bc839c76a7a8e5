"""The building blocks that every module of the package shares.

Reading      parse(text, names, complex_names, evaluate)     typed text → SymPy, never executed
             read_ode(text, ics)                             the same for lines with y′, dy/dx or differentials
             sym(name)                                       the symbol that `parse` gives for that name (real)
             typed_latex(text)                               LaTeX of a text as it was typed
             split_top(text, separator)                      the pieces between separators outside every bracket
Answering    result(expression, **fields)                    the answer record of an expression
             inexact_result(value, input_latex)              the same for a decimal where no closed form came
             step(title, latex, why)                         one worked step
             steps_ending_in(steps, latex)                   the steps when they end in the answer, else none
             to_text, to_latex, spoken, decimal              how an expression is written: plain, LaTeX, in a sentence
             factor_latex(expression)                        LaTeX after an operator: a sum or a negative value in brackets
             UserError(message)                              what the user is told when something cannot be done
Checking     value_at(expression, {symbol: number})          a float or complex, in the real reading; None where undefined
             same_value(a, b)                                whether two expressions agree at several points
Choosing     simplest(expression)                            the form that a textbook would print
             variable_of(request, *expressions)              the variable meant when none is given
             whole_number(text, what)                        the integer that a field comes to

The request's definitions and angle unit hold in all of them (`begin_request`): nobody else needs to look at `defs`
or `angle`. In degrees, `parse('sin(30)')` is 1/2, and what is written reads `sin(x)` again.

An operation is a function `op_<name>(request) -> answer`, found by `tavelo_cas`. Never write a bare `except:`: the
worker ends a request that takes too long with a KeyboardInterrupt, which `except Exception` lets through.
"""

import re

import sympy as sp
from sympy import S

import tv_print
import tv_syntax
from tv_forms import simplest
from tv_operations import likeliest, operation_of
from tv_print import decimal
from tv_reading import (
    only_defined_functions,
    UserError,
    add_definition,
    begin_request,
    current,
    free,
    freed,
    fresh_letter,
    parse,
    read_ode,
    sym,
    to_text,
    typed_latex,
)
from tv_syntax import split_top
from tv_values import decimal_value, same_value, value_at

__all__ = [
    'UserError', 'parse', 'read_ode', 'sym', 'typed_latex', 'split_top', 'result', 'step', 'steps_ending_in',
    'to_text', 'to_latex', 'factor_latex', 'spoken', 'decimal', 'value_at', 'same_value', 'simplest',
    'inexact_result', 'variable_of', 'whole_number', 'begin_request', 'add_definition', 'only_defined_functions',
    'fresh_letter', 'free', 'freed',
]


def to_latex(expression):
    return tv_print.latex_of(sp.sympify(expression, strict=True), current.unit)


def factor_latex(expression):
    """What can follow an operator: in brackets when it is a sum or begins with a sign."""
    latex = to_latex(expression)
    return rf'\left({latex}\right)' if expression.is_Add or latex.startswith('-') else latex


def spoken(expression):
    """A short formula inside a sentence: x², 2π, eˣ, sen x."""
    return tv_print.spoken_of(sp.sympify(expression, strict=True), current.unit)


def step(title, latex, why=None):
    """One worked step; the title names the move, the reason answers «¿Por qué?»."""
    record = {'title': title, 'latex': latex}
    if why:
        record['why'] = why
    return record


def steps_ending_in(steps, latex):
    """The steps when the last one ends in the answer as shown; none otherwise, for they would only confuse."""
    if steps:
        last, wanted = _squeezed(steps[-1]['latex']), _squeezed(latex)
        if last.endswith(wanted) and _WHOLE.search(last[: len(last) - len(wanted)]):
            return steps
    return []


def result(expression, **fields):
    """The answer record of an expression; given fields replace those derived from it. `numeric=False`: no decimal value."""
    expression = sp.sympify(expression, strict=True)
    answer = {'ok': True}
    answer['text'] = fields.pop('text', None) or to_text(expression)
    answer['latex'] = fields.pop('latex', None) or to_latex(expression)
    numeric = fields.pop('numeric', None)
    if numeric is None:
        numeric = _decimal_value(expression)
    if numeric is not None:
        answer['numeric'] = numeric
    answer['warnings'] = [warning for warning in fields.pop('warnings', None) or [] if warning]
    answer['steps'] = fields.pop('steps', None) or []
    answer.update({name: value for name, value in fields.items() if value is not None})
    return answer


def inexact_result(value, input_latex, digits=12):
    """The answer record of a decimal value that stands in for a closed form."""
    text, latex = decimal(value, digits), rf'\approx {to_latex(value)}'
    warnings = [f'No encontré una forma cerrada; valor numérico ≈ {text}.']
    if (likely := _likely_form(text)) is not None:
        warnings.append(f'Todas sus cifras coinciden con las de {spoken(likely)}.')
    return result(value, text=text, latex=latex, numeric=text, inexact=True, inputLatex=input_latex, warnings=warnings)


def _likely_form(text):
    """The simple number that a dozen digits speak for, one chance in a million aside."""
    from tv_exact import exact_number

    digits = text.replace('-', '').replace('.', '').lstrip('0')
    if not re.fullmatch(r'-?\d+\.\d+', text) or len(digits) < 11:
        return None
    found = exact_number(sp.Rational(text), text, sp.Rational(1, 1000))
    return None if found == sp.Rational(text) else found


def variable_of(request, *expressions):
    """The variable a request works in: its `var`, else x or the likeliest letter of the expressions."""
    name = str(request.get('var') or '').strip()
    if name:
        if not tv_syntax.is_name(name):
            raise UserError(f'«{name}» no es una variable.')
        return sym(name)
    free = {symbol.name for expression in expressions for symbol in expression.free_symbols}
    return sym(likeliest(free, getattr(operation_of(request), 'first', '')))


def whole_number(text, what):
    """The integer that a field comes to, where a letter stands for its value; `what` is how a refusal calls it."""
    value = parse(str(text)) if str(text).strip() else sp.nan
    if not value.is_Integer:
        raise UserError(f'{what} debe ser un número entero.')
    return int(value)


# What may stand before the answer in the last formula, so that 2 is not found in 12 or in x + 2.
_WHOLE = re.compile(
    r'(^|[=<>,:]|\\|\\(Rightarrow|to|in|approx|sim|leq?|geq?|neq?|pm)|\\text\{[^{}]*\}|\\xrightarrow(\[[^\]]*\])?\{[^{}]*\})$'
)
_IDLE = re.compile(r'\\(left|right|quad)(?![A-Za-z])|\\[,;]|\\\\|\\(begin|end)\{aligned\}|\[4pt\]|[& ]')


def _squeezed(latex):
    """LaTeX without what only serves its layout."""
    return _IDLE.sub('', latex)


def _decimal_value(expression):
    if not isinstance(expression, sp.Expr) or expression.free_symbols:
        return None
    if expression.has(S.NaN, S.Infinity, S.NegativeInfinity, S.ComplexInfinity):
        return None
    value = decimal_value(expression)
    real, imaginary = value.as_real_imag()
    return decimal(value) if real.is_Number and imaginary.is_Number else None
