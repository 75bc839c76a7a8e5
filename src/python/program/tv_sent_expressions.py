"""SymPy's expressions as lines for the graphs and for the algebra notebook."""

import re
from numbers import Real

import sympy as sp
from sympy.core.alphabets import greeks
from sympy.core.function import AppliedUndef
from sympy.printing.str import StrPrinter

X = sp.Symbol('x')

DRAWN = set(
    'sin cos tan cot sec csc asin acos atan asec acsc atan2 sinh cosh tanh coth sech csch asinh acosh atanh '
    'exp log Abs sign floor ceiling erf factorial Mod Piecewise'.split()
)
"""The functions that the graphs know. They would read any other name as a product of parameters, and draw that."""


GREEK = {*greeks, 'lamda', *'Gamma Delta Theta Lambda Xi Pi Sigma Upsilon Phi Psi Omega'.split()}
"""The letters that the algebra notebook knows by these names."""


def is_drawn(value):
    return isinstance(value, (sp.Expr, sp.Rel, Real)) and not isinstance(value, sp.MatrixExpr)


def text_of(value):
    """In an equation, e and i are letters where nothing shows that they are numbers, and the answer says so."""
    letters = set() if isinstance(value, sp.Rel) else {symbol.name for symbol in getattr(value, 'free_symbols', ())}
    # Beside other letters, φ and τ are letters, too.
    for name in letters if letters <= {'phi', 'tau'} else letters & {'e', 'i'}:
        raise ValueError(f'El símbolo «{name}» se leería como un número: dale otro nombre.')
    return _Line().doprint(value)


def curve(value):
    expression = _drawable(sp.sympify(value))
    if expression.has(sp.I):
        raise ValueError('plot no dibuja expresiones con números complejos.')
    letters = {symbol.name: symbol for symbol in expression.free_symbols}
    if isinstance(expression, sp.Rel):
        return text_of(expression)
    if 'y' in letters:
        return f'{text_of(expression)} = 0'
    if len(letters) == 1:
        expression = expression.xreplace({next(iter(letters.values())): X})
    expression = sp.piecewise_fold(expression)
    if isinstance(expression, sp.Piecewise):
        pieces = (text_of(value) if when is sp.true else f'{_condition(when)}: {text_of(value)}' for value, when in expression.args)
        return f'{{{", ".join(pieces)}}}'
    return f'y = {text_of(expression)}'


def _drawable(expression):
    if isinstance(expression, sp.Rel):
        return expression.func(*map(_drawable, expression.args), evaluate=False)
    expression = expression.doit().replace(sp.gamma, lambda z: sp.factorial(z - 1))
    expression = expression.replace(sp.acot, lambda z: sp.atan(1 / z))
    expression = expression.replace(lambda part: isinstance(part, sp.Heaviside), lambda step: step.rewrite(sp.Piecewise))
    for part in expression.atoms(sp.Function, sp.Integral, sp.Derivative, sp.Sum, sp.Product, sp.Order):
        if part.func.__name__ not in DRAWN:
            advice = 'quítalo con .removeO()' if part.is_Order else 'calcula unos puntos y envía las dos listas'
            raise ValueError(f'plot no sabe dibujar {part}: {advice}.')
    return expression


def _condition(when):
    """A piece is chosen by inequalities alone, joined without brackets."""
    when = when.replace(sp.Eq, lambda a, b: (a >= b) & (a <= b)).replace(sp.Ne, lambda a, b: (a < b) | (a > b))
    return text_of(sp.to_dnf(when))


class _Line(StrPrinter):
    """Where a line is typed, `log` is the decimal logarithm."""

    NAMES = {'log': 'ln', 'Abs': 'abs', 'ceiling': 'ceil', 'Mod': 'mod'}

    def doprint(self, expression):
        return super().doprint(expression).replace('**', '^')

    def _print_Function(self, call):
        name = call.func.__name__
        return f'{self.NAMES.get(name, name)}({self.stringify(call.args, ", ")})'

    def _print_Limit(self, limit):
        return f'limit({self.stringify(limit.args[:3], ", ")}, {limit.args[3]})'

    def _print_Integral(self, whole):
        """Also a sum or a product. Each limit has a call of its own: integrate(x*y, x, 0, 1)."""
        text = self._print(whole.function)
        for limit in whole.limits:
            text = f'{whole.func.__name__.lower()}({text}, {self.stringify(limit, ", ")})'
        return text

    _print_Sum = _print_Product = _print_Integral

    def _print_Derivative(self, derivative):
        """Of an unknown function y''(x)."""
        of, steps = derivative.expr, derivative.variable_count
        text = self._print(of)
        if isinstance(of, AppliedUndef) and of.args == derivative.variables[:1] and len(steps) == 1:
            return text.replace('(', "'" * steps[0][1] + '(', 1)
        for variable, order in steps:
            text = f'diff({text}, {self._print(variable)}, {order})'
        return text

    def _print_Symbol(self, symbol):
        """A name of several letters is the first with the others for its index: `vel` would be a product."""
        word, rest = re.match('([A-Za-z]*)(.*)', symbol.name).groups()
        if len(word) < 2 or word in GREEK:
            return {'xi': 'ξ', 'lamda': 'lambda'}.get(word, word) + rest
        return f'{word[0]}_{word[1:]}{rest.replace("_", "")}'

    def _print_And(self, conditions):
        return self.stringify(conditions.args, ' and ')

    def _print_Or(self, conditions):
        return self.stringify(conditions.args, ' or ')

    def _print_Exp1(self, _):
        return 'e'

    def _print_GoldenRatio(self, _):
        return '((1 + sqrt(5))/2)'

    def _print_ImaginaryUnit(self, _):
        return 'i'

    def _print_Relational(self, relation):
        sign = '=' if relation.rel_op == '==' else relation.rel_op
        return f'{self._print(relation.lhs)} {sign} {self._print(relation.rhs)}'
