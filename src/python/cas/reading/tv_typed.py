"""LaTeX of typed mathematics as it was typed: sin(pi/6) stays a sine, 3(x-2) keeps its parentheses."""

from sympy import Symbol

from tv_names import FUNCTIONS, OF_ANGLE, OPERATORS, TO_ANGLE
from tv_print import NAMES, latex_of

# How tightly a piece of LaTeX holds together; a piece goes in parentheses where something tighter is needed.
SUM, PRODUCT, POWER, ATOM = range(4)

_SIGNS = {'=': '=', '!=': r'\neq', '<': '<', '<=': r'\leq', '>': '>', '>=': r'\geq'}
_CONSTANTS = {
    'pi': r'\pi',
    'e': 'e',
    'i': 'i',
    'oo': r'\infty',
}


def latex_of_tree(tree):
    return _write(tree)[0]


def _write(tree):
    return _WRITERS[tree[0]](*tree[1:])


def _in(tree, least):
    text, hold = _write(tree)
    return text if hold >= least else _round(text)


def _round(text):
    return rf'\left({text}\right)'


def _number(text):
    mantissa, _, exponent = text.lower().partition('e')
    return (rf'{mantissa} \cdot 10^{{{int(exponent)}}}', PRODUCT) if exponent else (mantissa, ATOM)


def _name(name):
    return _CONSTANTS.get(name) or latex_of(Symbol(name)), ATOM


def _add(*terms):
    text = _in(terms[0], SUM)
    for term in terms[1:]:
        text += f' - {_in(term[1], PRODUCT)}' if term[0] == 'neg' else f' + {_in(term, PRODUCT)}'
    return text, SUM


def _mul(left, right):
    left, right = _in(left, PRODUCT), _in(right, PRODUCT)
    between = r' \cdot ' if right[0].isdigit() or right.startswith(r'\frac') and left[-1].isdigit() else ' '
    return left + between + right, PRODUCT


def _pow(base, exponent):
    exponent = latex_of_tree(exponent)
    if base[0] == 'call' and len(base[2]) == 1:
        name = _class_name(base[1])
        if name in NAMES:
            return f'{NAMES[name]}^{{{exponent}}}{_argument(base[2][0])}', PRODUCT
    return f'{_in(base, ATOM)}^{{{exponent}}}', POWER


def _class_name(name):
    found = OF_ANGLE.get(name) or TO_ANGLE.get(name)
    if found:
        return found.__name__
    return {'ln': 'log', 'log': 'log'}.get(name) or getattr(FUNCTIONS.get(name, (None,))[0], '__name__', name)


def _argument(tree):
    if tree[0] in ('num', 'name') or (tree[0] == 'mul' and all(part[0] in ('num', 'name') for part in tree[1:])):
        return ' ' + latex_of_tree(tree)
    if tree[0] == 'call' and tree[1] in ('Abs', 'abs'):
        return latex_of_tree(tree)
    return _round(latex_of_tree(tree))


def _call(name, arguments):
    if name in OPERATORS:
        written = _operator(OPERATORS[name], arguments)
        if written:
            return written, PRODUCT
    texts = [latex_of_tree(argument) for argument in arguments]
    count = len(texts)
    if count == 1:
        if name in ('sqrt', 'cbrt'):
            return rf'\sqrt{"[3]" if name == "cbrt" else ""}{{{texts[0]}}}', ATOM
        if name == 'exp':
            return f'e^{{{texts[0]}}}', POWER
        if name in ('Abs', 'abs'):
            return rf'\left|{texts[0]}\right|', ATOM
        if name in ('log10', 'log2'):
            return rf'\log_{{{name[3:]}}}{_argument(arguments[0])}', PRODUCT
        if name == 'factorial':
            return f'{_in(arguments[0], ATOM)}!', POWER
        if name == 'Matrix':
            return texts[0], ATOM
        if name in ('floor', 'ceil', 'ceiling'):
            side = 'floor' if name == 'floor' else 'ceil'
            return rf'\left\l{side} {texts[0]}\right\r{side}', ATOM
        if _class_name(name) in NAMES:
            return NAMES[_class_name(name)] + _argument(arguments[0]), PRODUCT
    if count == 2 and name in ('root', 'nthRoot'):
        return rf'\sqrt[{texts[1]}]{{{texts[0]}}}', ATOM
    if count == 2 and name == 'log':
        return rf'\log_{{{texts[1]}}}{_argument(arguments[0])}', PRODUCT
    if count == 2 and name in ('binomial', 'nCr'):
        return rf'\binom{{{texts[0]}}}{{{texts[1]}}}', ATOM
    shown = _name(name)[0] if len(name) == 1 else rf'\operatorname{{{name}}}'
    return shown + _round(r',\, '.join(texts)), ATOM


def _operator(operation, arguments):
    body, rest = _in(arguments[0], PRODUCT), [latex_of_tree(argument) for argument in arguments[1:]]
    if not rest:
        return None
    variable = rest[0]
    if operation == 'diff':
        order = f'^{{{rest[1]}}}' if len(rest) > 1 and rest[1] != '1' else ''
        return rf'\frac{{d{order}}}{{d{variable}{order}}} {body}'
    if operation == 'integrate':
        limits = rf'_{{{rest[1]}}}^{{{rest[2]}}}' if len(rest) > 2 else ''
        return rf'\int{limits} {body} \, d{variable}'
    if operation == 'limit' and len(rest) > 1:
        return rf'\lim_{{{variable} \to {rest[1]}}} {body}'
    if operation in ('summation', 'product') and len(rest) > 2:
        sign = r'\sum' if operation == 'summation' else r'\prod'
        return rf'{sign}_{{{variable}={rest[1]}}}^{{{rest[2]}}} {body}'
    return None


def _list(items):
    rows = [item[1] if item[0] == 'list' else None for item in items]
    if None in rows:
        rows = [items]
    inside = r' \\ '.join(' & '.join(latex_of_tree(cell) for cell in row) for row in rows)
    return rf'\begin{{pmatrix}}{inside}\end{{pmatrix}}', ATOM


def _relation(signs, sides):
    text = latex_of_tree(sides[0])
    for sign, side in zip(signs, sides[1:]):
        text += f' {_SIGNS[sign]} {latex_of_tree(side)}'
    return text, SUM


def _prime(name, order, argument, variable):
    if variable:
        power = f'^{{{order}}}' if order > 1 else ''
        return rf'\frac{{d{power}{name}}}{{d{variable}{power}}}', ATOM
    return name + "'" * order + (_round(latex_of_tree(argument)) if argument else ''), ATOM


_WRITERS = {
    'num': _number,
    'name': _name,
    'add': _add,
    'neg': lambda tree: ('-' + _in(tree, PRODUCT), SUM),
    'mul': _mul,
    'div': lambda above, below: (rf'\frac{{{latex_of_tree(above)}}}{{{latex_of_tree(below)}}}', PRODUCT),
    'pow': _pow,
    'degrees': lambda tree: (_in(tree, ATOM) + r'^{\circ}', POWER),
    'factorial': lambda tree: (_in(tree, ATOM) + '!', POWER),
    'call': _call,
    'list': _list,
    'tuple': lambda items: (_round(r',\, '.join(latex_of_tree(item) for item in items)), ATOM),
    'rel': _relation,
    'prime': _prime,
}
