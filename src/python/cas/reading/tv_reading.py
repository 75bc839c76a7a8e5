"""Typed text becomes SymPy: what the names of a line mean, with the definitions and the angle unit of its request."""

import re
from contextlib import contextmanager
from dataclasses import dataclass, field

import sympy as sp
from sympy import Add, Integer, Mul, Pow, Rational, S, Symbol, pi

import tv_angles
import tv_print
import tv_kinds
import tv_syntax
import tv_typed
from tv_names import (
    CONSTANTS,
    FUNCTIONS,
    OF_ANGLE,
    OF_SPACE,
    OPERATORS,
    TO_ANGLE,
    NameProblem,
    divide,
    factorial,
    power,
)
from tv_operations import OPERATIONS, USUAL, likeliest
from tv_syntax import GREEK, SyntaxProblem, split_top
from tv_values import base_for, value_at


class UserError(Exception):
    """Something the user should be told, as a Spanish sentence: it becomes the answer's `error`."""


def sym(name, complex=False):
    """The symbol of that name: real, unless `complex` is asked."""
    return Symbol(name, complex=True) if complex else Symbol(name, real=True)


def parse(text, names=None, complex_names=(), evaluate=True):
    """The SymPy expression of a typed text. Raises UserError when it cannot be read.

    `names` maps names to what they stand for: a symbol, any expression, or a callable (then the name is a function).
    `complex_names` are read as complex symbols. With `evaluate=False` the sums, products and powers stay as typed:
    1/sqrt(2) keeps its denominator and 3*(x-2) its factor. A relation is Eq, Lt, Le, Gt, Ge or Ne, never evaluated;
    `0 < x < 5` is an And. `[[1,2],[3,4]]` is an ImmutableMatrix, and so is `[1,2,3]` (one row).
    """
    scope = _Scope(dict(names or {}), frozenset(complex_names), evaluate)
    scope.text = str(text)
    return _reading(lambda: scope.build(tv_syntax.read(scope.text, scope.is_function)))


def with_integrals_held(x, read):
    """What `read()` gives when each integral with x only in its limits stays unworked, to be derived as it stands."""
    before, current.deriving = current.deriving, x
    try:
        return read()
    finally:
        current.deriving = before


def to_text(expression):
    """Plain text: powers with ^, natural logarithm as log. `parse` reads it back."""
    return tv_print.text_of(sp.sympify(expression, strict=True), current.unit)


def typed_latex(text, names=None):
    """LaTeX of a text as it was typed, without any simplification; `names` as for `parse`."""
    scope = _Scope(dict(names or {}))
    pieces = split_top(str(text)) or ['']
    return _reading(
        lambda: r',\; '.join(
            tv_typed.latex_of_tree(tv_syntax.read(piece, scope.is_function, leibniz=True)) for piece in pieces
        )
    )


@dataclass
class Ode:
    """A differential equation, or a system, as typed: y'' + y = 0, y(0) = 1."""

    equations: list  # Eq in functions of `variable`; derivatives are Derivative(y(x), x)
    functions: list  # y(x), in the order in which they appear
    variable: Symbol
    conditions: dict = field(
        default_factory=dict
    )  # y(0) or Subs(Derivative(y(x), x), x, 0) → value, as sympy.dsolve wants
    differentials: tuple = None  # (M, N) with plain symbols when typed as M dx + N dy = 0


def read_ode(text, ics=''):
    """Reads a differential equation with y', y'', dy/dx or differentials dx, dy; its conditions may stand in `text` or `ics`."""
    return _reading(lambda: _read_ode(text, ics))


def begin_request(request, answer, find):
    """Makes the request's definitions and angle unit hold until the next request.

    `answer` is asked for the operations inside an expression, as in 2 + diff(x^3, x); `find` gives a function of a
    module that itself stands on reading."""
    unit = {'deg': pi / 180, 'grad': pi / 200}.get(request.get('angle'))
    bound = {name.strip() for key in ('var', 'letters') for name in str(request.get(key) or '').split(',')}
    definitions = {}
    for entry in request.get('defs') or []:
        params = [str(name) for name in entry.get('params') or []]
        if params or entry['name'] not in bound:
            definitions[str(entry['name'])] = (params, str(entry.get('body', '')))
    if unit and not tv_angles.speaks_of_angles(request, definitions):
        unit = None
    current.unit, current.definitions, current.depth, current.answer = unit, definitions, 0, answer
    current.find, current.warnings = find, []
    current.own_names = {str(entry['name']) for entry in request.get('defs') or [] if not entry.get('params')}
    current.letters = ()
    tv_print.forget_numbers()
    bodies = [body for _, body in definitions.values()]
    texts = [value for key, value in request.items() if key != 'defs' and isinstance(value, str)]
    current.names = set(re.findall(r'[A-Za-z]\w*', ' '.join([*texts, *bodies])))


def free(letters):
    """Takes their values from these letters until the next request; functions stay."""
    current.definitions = {
        name: entry for name, entry in current.definitions.items() if name not in {*letters} or entry[0]
    }


@contextmanager
def freed(letters):
    """Inside, these letters have no value."""
    saved = current.definitions
    free(letters)
    try:
        yield
    finally:
        current.definitions = saved


def fresh_letter(names, *beside, complex_domain=False):
    """A symbol for what a step introduces: the first of these names that neither the question nor `beside` has."""
    taken = current.names | {str(symbol) for symbol in beside}
    return sym(next((name for name in names if name not in taken), names[0]), complex_domain)


def add_definition(name, params, body):
    """Adds a definition to those of the request. Raises UserError when it can never be used."""
    if not tv_syntax.is_name(name):
        raise UserError('Nombre no válido: usa f(x) o a.')
    taken = {*CONSTANTS, *FUNCTIONS, *OF_ANGLE, *TO_ANGLE, *OPERATORS} - GREEK
    # After e(t) = 5t², the e of e^x is the number that it was.
    taken -= {'D', *current.letters, *(_TAKEN_LETTERS if params else ())}
    if name in taken:
        meaning = _TAKEN_LETTERS.get(name)
        raise UserError(
            f'«{name}» es {meaning}: guarda el valor con otra letra.'
            if meaning
            else f'«{name}» ya tiene un significado: elige otro nombre.'
        )
    if not body.strip():
        raise UserError(f'Falta lo que vale «{name}».')
    current.definitions = {**current.definitions, name: (list(params), body)}


def only_defined_functions(text):
    """Whether every function with a prime in a text is one that the user defined: then it is no differential equation."""
    primed = set(re.findall(r"([A-Za-z]\w*)'", text))
    applied = '=' not in text or not re.search(r"'(?!['(])|,", text)  # y′ = y and y(0) = 1 speak of an unknown y
    return bool(primed) and applied and all(map(_derived_by, primed))


def _derived_by(name):
    """The x of a function f(x), or of an f that holds a formula in x; None for any other name. An unknown y may have had a value."""
    params, _ = current.definitions.get(name, ((), None))
    if params:
        return params[0] if len(params) == 1 else None
    return variable_in(name) if name in current.definitions and name not in USUAL else None


def letters_named(text, known=()):
    """The letters that a text names, also in the formulas and functions that it uses; `known` ones aside."""
    found = set()
    for name in tv_syntax.names_in(text) - {*known}:
        if name in current.definitions:
            params, body = current.definitions[name]
            inside = letters_named(body, {*known, *params, name})
            found |= inside or ({name} if not params else set())
        elif _is_letter(name):
            found.add(name)
    return found


def _is_letter(name):
    """Whether a name that holds nothing is a letter. So is the Ci that has had a value, and is asked for."""
    return name not in _WITH_A_MEANING or name in current.letters or name in current.own_names


def letters_held():
    """The letters that hold a number. Any other name stands for its formula, its function or its matrix."""
    return {
        name
        for name, (params, body) in current.definitions.items()
        if not params and name != 'ans' and not re.search(r'[\[{]', body) and not letters_named(body, {name})
    }


def variable_in(name):
    """The x of a name that holds a formula in x: p(3) is its value there. None for any other name."""
    params, body = current.definitions[name]
    usual = letters_named(body, {name}) & {*USUAL} if not params and not re.search(r'[\[{<>=]', body) else ()
    return next(iter(usual)) if len(usual) == 1 else None


class _Request:
    """What holds for every line of one request."""

    unit = None
    definitions = {}
    depth = 0
    answer = None
    find = None
    letters = ()  # names of constants that are letters here
    names = frozenset()  # every name in the question
    own_names = frozenset()  # names with a value: vo is no product, and h(x + 1) is one, also where they are asked for
    deriving = None  # the variable of `with_integrals_held`
    put_in = set()  # names whose values were
    warnings = []  # of the operations inside an expression: their conditions hold for the whole


current = _Request()


_WITH_A_MEANING = {*CONSTANTS, *FUNCTIONS, *OF_ANGLE, *TO_ANGLE, *OPERATORS, 'cis'} - GREEK - {'D'}
_TAKEN_LETTERS = {'i': 'la unidad imaginaria, también en (1 + i)³', 'e': 'el número 2.718…, también en eˣ'}
_UNDOES = {'exp': sp.log, 'sin': sp.asin, 'cos': sp.acos, 'cosh': sp.acosh, 'tanh': sp.atanh}
_RELATIONS = {'=': sp.Eq, '!=': sp.Ne, '<': sp.Lt, '<=': sp.Le, '>': sp.Gt, '>=': sp.Ge}


def _reading(work):
    try:
        return work()
    except (SyntaxProblem, NameProblem) as problem:
        raise UserError(str(problem)) from None
    except RecursionError:
        raise UserError('La expresión es demasiado complicada.') from None
    except ZeroDivisionError:
        raise UserError('No se puede dividir entre cero.') from None
    except sp.matrices.exceptions.ShapeError:
        raise UserError('Los tamaños de las matrices no permiten esa operación.') from None


class _Scope:
    """What the names of one text mean, and how its tree becomes SymPy."""

    def __init__(self, names, complex_names=frozenset(), evaluate=True, functions=(), variable=None):
        self.names = names
        self.complex_names = complex_names
        self.evaluate = evaluate
        self.functions = functions
        self.variable = variable
        self.text = ''

    def is_function(self, name, inside):
        if name in self.names:
            return callable(self.names[name]) and not isinstance(self.names[name], sp.Basic)
        if name in self.complex_names:
            return False
        if name in self.functions:
            numbers = {*CONSTANTS, *FUNCTIONS, *OF_ANGLE, *TO_ANGLE}  # y(ln 2) = 1 is a condition, y(1 - a) a product
            condition = re.match(rf"\s*{name}'*\({re.escape(inside)}\)\s*=(.*)$", self.text)
            if condition and not tv_syntax.names_in(condition[1]) & {*self.functions}:  # y(L) = 0
                numbers |= tv_syntax.names_in(inside) - {str(self.variable)}
            return inside == str(self.variable) or tv_syntax.names_in(inside) <= numbers
        if name in current.definitions:
            return bool(current.definitions[name][0] or variable_in(name))
        if name in current.own_names and name not in ('x', 'y', 'z'):  # x(t) is one, whatever x was
            return False
        letters = tv_syntax.names_in(inside)
        is_letter = name == 'D' and '=' in self.text and not letters & {'x', 't'}  # D(x²) = 2x, but M = D(a − b)
        is_known = name in FUNCTIONS or name in OF_ANGLE or name in TO_ANGLE or name in OPERATORS or name == 'cis'
        if is_known and not is_letter:
            return True
        if len(name) > 1 and name not in GREEK and name not in CONSTANTS and not any(c.isdigit() for c in name):
            raise SyntaxProblem(f'No conozco la función «{name}».')
        # Nobody multiplies by (t) or (0): V(t) = V(0)·e^(−t) is about a function, too, and N(0) = 5 is not false.
        # The h of A = h(B + b)/2 is a factor.
        is_of_sum = letters and not letters & {'x', 't'} and re.search(r'(?<=[\w)])[-+]', inside)
        is_called = (name in ('f', 'g', 'h', 'D') and not is_of_sum) or re.search(rf'\b{name}\((?:(?!{name})[A-Za-z]|0)\)', self.text)
        is_letter = len(name) == 1 and name not in CONSTANTS
        if is_letter and is_called and self.text and not re.search(rf'\b{name}\b(?!\s*\()', self.text):
            raise SyntaxProblem(
                f'«{name}» no está definida: escribe antes Define {name}({'t' if name == 'x' else 'x'}) = … (o {name}*(…) si es un producto).'
            )
        return False

    def build(self, tree):
        return getattr(self, 'build_' + tree[0])(*tree[1:])

    def value(self, tree):
        """What may be added and multiplied: an expression or a matrix."""
        return tv_kinds.value(self.build(tree))

    def scalar(self, tree, place):
        return tv_kinds.scalar(self.build(tree), place)

    def build_num(self, text):
        value = Rational(text)
        return Integer(value.p) if value.q == 1 else value

    def build_name(self, name):
        if name in self.names:
            return sp.sympify(self.names[name], strict=True)
        if name in self.complex_names:
            return sym(name, complex=True)
        if name in self.functions:
            return sp.Function(name)(self.variable)
        if name in current.definitions and not (name in _TAKEN_LETTERS and current.definitions[name][0]):
            return self.defined(name, [])
        if name in CONSTANTS and name not in current.letters:
            return CONSTANTS[name]
        if not _is_letter(name):
            raise SyntaxProblem(f'A «{name}» le falta su argumento: {name}(x).')
        return sym(name)

    def defined(self, name, arguments):
        params, body = current.definitions[name]
        current.put_in.add(name)
        variable = not params and len(arguments) == 1 and variable_in(name)
        if variable:
            params = [variable]
            if arguments[0] != sym(variable):
                place = tv_print.spoken_of(arguments[0], current.unit)
                current.warnings.append(f'Es {name} con {variable} = {place}: el producto se escribe {name}·({place}).')
        if len(params) != len(arguments):
            raise SyntaxProblem(
                f'«{name}» necesita {len(params)} argumento{"s" if len(params) != 1 else ""}: {name}({", ".join(params)}).'
                + (tv_syntax.comma_hint(self.text) if len(arguments) > len(params) else '')
            )
        current.depth += 1
        try:
            if current.depth > 30:
                raise SyntaxProblem(f'La definición de «{name}» se usa a sí misma.')
            names = {**self.names, **dict(zip(params, arguments))}  # the letters inside count as if they had been typed
            scope = _Scope(names, self.complex_names, self.evaluate)
            return scope.build(tv_syntax.read(body, scope.is_function))
        finally:
            current.depth -= 1

    def build_add(self, *terms):
        built = [self.value(term) for term in terms]
        if any(getattr(term, 'is_Matrix', False) for term in built):
            if not all(getattr(term, 'is_Matrix', False) for term in built):
                raise SyntaxProblem('No se puede sumar un número con una matriz.')
            return sum(built[1:], built[0])
        return Add(*built) if self.evaluate else Add(*built, evaluate=False)

    def build_neg(self, tree):
        built = self.value(tree)
        if self.evaluate or built.is_Number or getattr(built, 'is_Matrix', False):
            return -built
        return Mul(-1, *Mul.make_args(built), evaluate=False)

    def build_mul(self, left, right):
        left, right = self.value(left), self.value(right)
        if self.evaluate or getattr(left, 'is_Matrix', False) or getattr(right, 'is_Matrix', False):
            return left * right
        return Mul(*Mul.make_args(left), *Mul.make_args(right), evaluate=False)

    def build_div(self, above, below):
        above, below = self.value(above), self.value(below)
        quotient = divide(above, below)
        if self.evaluate or getattr(above, 'is_Matrix', False) or (above.is_Integer and below.is_Integer):
            return quotient
        inverse = Pow(below, -1, evaluate=False)
        return inverse if above == 1 else Mul(*Mul.make_args(above), inverse, evaluate=False)

    def build_pow(self, base, exponent):
        base, exponent = self.value(base), self.scalar(exponent, 'un exponente')
        raised = power(base, exponent)
        return raised if self.evaluate or getattr(base, 'is_Matrix', False) else _unworked(base, exponent)

    def build_degrees(self, tree):
        """So many degrees, in the request's angle unit."""
        return self.scalar(tree, 'un ángulo') * (pi / 180 / (current.unit or 1))

    def build_factorial(self, tree):
        return factorial(self.scalar(tree, 'un factorial'))

    def build_list(self, items):
        built = [self.build(item) for item in items]
        if not built:
            raise SyntaxProblem('La lista está vacía.')
        if all(getattr(item, 'is_Matrix', False) for item in built):
            if len({item.cols for item in built}) > 1:
                raise SyntaxProblem('Todas las filas de la matriz deben tener los mismos elementos.')
            return sp.ImmutableMatrix([row for item in built for row in item.tolist()])
        return tv_kinds.row(built)

    def build_tuple(self, items):
        return sp.Tuple(*(self.build(item) for item in items))

    def build_rel(self, signs, sides):
        built = [self.value(side) for side in sides]
        if len(signs) == 1 and signs[0] == '=' and any(getattr(side, 'is_Matrix', False) for side in built):
            return sp.Eq(*built)
        for i, sign in enumerate(signs):
            tv_kinds.check_comparison(sign, built[i : i + 2])
        links = [_RELATIONS[sign](built[i], built[i + 1], evaluate=False) for i, sign in enumerate(signs)]
        return links[0] if len(links) == 1 else sp.And(*links, evaluate=False)

    def build_prime(self, name, order, argument, variable):
        if name in self.functions:
            x = self.variable
            derivative = sp.Derivative(sp.Function(name)(x), (x, order))
            at = x if argument is None else self.scalar(argument, 'una derivada')
            return derivative if at == x else sp.Subs(derivative, x, at)
        if argument is not None and (letter := _derived_by(name)):
            derivative_at = current.find('tv_derived', 'derivative_at')
            inner = sym(letter)
            scope = _Scope({}, self.complex_names, evaluate=False)
            function = with_integrals_held(inner, lambda: scope.defined(name, [inner]))
            if function.has(sp.Integral):
                slope = function.doit(integrals=False).diff(inner)
                function, order = (
                    (scope.defined(name, [inner]), order) if slope.has(sp.Integral) else (slope, order - 1)
                )
            with freed(letters_held() & {*USUAL}):
                point = self.scalar(argument, 'una derivada')
            return derivative_at(name, function, inner, order, point, as_typed=not self.evaluate)
        raise SyntaxProblem(f'{name}{"′" * order} solo tiene sentido en una ecuación diferencial, como y′ = x·y.')

    def build_call(self, name, trees):
        if name in OPERATORS and name not in self.names and name not in current.definitions:
            return self.nested_operation(name, trees)
        arguments = self.in_space(trees) if name in OF_SPACE else [self.build(tree) for tree in trees]
        if name in self.names:
            return sp.sympify(self.names[name](*arguments), strict=True)
        if name in self.functions:
            return sp.Function(name)(*arguments)
        if name in current.definitions:
            return self.defined(name, arguments)
        if name == 'cis':
            self.count(name, arguments, 1, 1)
            angle = tv_kinds.scalar(arguments[0], '«cis»') * (current.unit or 1)
            return sp.cos(angle) + S.ImaginaryUnit * sp.sin(angle)
        if not self.evaluate and name in _UNDOES and len(arguments) == 1 and isinstance(arguments[0], sp.Expr):
            inner = arguments[0] * current.unit if current.unit and name in OF_ANGLE else arguments[0]
            # exp(ln x) and sin(asin x) are x only where the inner function has a value.
            if inner.free_symbols and inner.has(_UNDOES[name]):
                return getattr(sp, name)(inner, evaluate=False)
        if name in OF_ANGLE:
            self.count(name, arguments, 1, 1)
            return OF_ANGLE[name](tv_kinds.scalar(arguments[0], f'«{name}»') * (current.unit or 1))
        if name in TO_ANGLE:
            self.count(name, arguments, *((2, 2) if name == 'atan2' else (1, 1)))
            angle = tv_kinds.call(name, TO_ANGLE[name], arguments)
            return angle / current.unit if current.unit else angle
        build, fewest, most = FUNCTIONS[name]
        self.count(name, arguments, fewest, most)
        if name in ('std', 'variance', 'varianza'):
            current.warnings.append('Como datos de una muestra: entre n − 1.')
        built = tv_kinds.call(name, build, arguments)
        if not self.evaluate and name in ('sqrt', 'cbrt', 'root'):
            index = {'sqrt': 2, 'cbrt': 3}.get(name) or arguments[1]
            return _unworked(arguments[0], S.One / index)
        # |x/x| is 1 only where x is not 0.
        if not self.evaluate and name in ('abs', 'Abs') and arguments[0].free_symbols and not arguments[0].is_Matrix:
            return sp.Abs(arguments[0], evaluate=False)
        # log_x x is 1 only where x is a base.
        if not self.evaluate and name == 'log' and built.is_number and arguments[-1].free_symbols:
            return Mul(sp.log(arguments[0]), Pow(sp.log(arguments[1]), -1, evaluate=False), evaluate=False)
        return built

    def in_space(self, trees):
        """What is derived with respect to x, y and z has letters there; only alone, z is the surface z = x² + y²."""
        with freed('xyz'):
            built = [self.build(tree) for tree in trees]
        if len({letter.name for part in built for letter in part.free_symbols} & {*'xyz'}) > 1:
            return built
        with freed(letters_held() & {*USUAL}):
            return [self.build(tree) for tree in trees]

    def count(self, name, arguments, fewest, most):
        if not fewest <= len(arguments) <= most:
            wanted = str(fewest) if fewest == most else f'entre {fewest} y {most}'
            raise SyntaxProblem(
                f'«{name}» necesita {wanted} argumento{"" if wanted == "1" else "s"}, no {len(arguments)}.'
                + (tv_syntax.comma_hint(self.text) if len(arguments) > most else '')
            )

    def nested_operation(self, name, trees):
        """An operator inside an expression, 2 + diff(x^3, x): answered as if it were the whole line."""
        operation = OPERATORS[name]
        fields = {
            'diff': ('var', 'order'),
            'integrate': ('var', 'lower', 'upper'),
            'limit': ('var', 'point', 'dir'),
            'summation': ('var', 'lower', 'upper'),
            'product': ('var', 'lower', 'upper'),
            'apart': ('var',),
        }.get(operation, ())
        if len(trees) > 1 and trees[1][0] == 'tuple':  # Integral(f, (x, 0, 1)), as results are written
            trees = [trees[0], *trees[1][1], *trees[2:]]
        if operation == 'integrate' and len(trees) == 3:  # 2·integrate(x², 0, 1) has two bounds, integrate(x², x, 3) one
            integrand = _nodes(trees[:1], 'name') + _nodes(trees[:1], 'call')
            variable = likeliest(letters_named(' '.join(name for _, name, *_ in integrand)))
            if trees[1][0] != 'name' or trees[1][1] not in {*USUAL, variable}:
                trees = [trees[0], ('name', variable), *trees[1:]]
        if operation in ('summation', 'product') and (trees[0][0] == 'list' or len(trees) > 1 and trees[1][0] != 'name'):
            values = [self.scalar(item, f'«{name}»') for item in (trees[0][1] if trees[0][0] == 'list' else trees)]
            return (Add if operation == 'summation' else Mul)(*values)
        if len(trees) > len(fields) + 1:
            raise SyntaxProblem(f'A «{name}» le sobran argumentos.' + tv_syntax.comma_hint(self.text))
        request = {'op': operation}
        names = dict(self.names)
        if len(trees) > 1:
            if trees[1][0] != 'name':
                raise SyntaxProblem(
                    f'El segundo argumento de «{name}» debe ser la variable.' + tv_syntax.comma_hint(self.text)
                )
            request['var'] = trees[1][1]
            names[request['var']] = sym(request['var'])
        # What the operation is about stays a letter in it, as in a line of its own.
        letters = letters_named(' '.join({name for _, name, *_ in _nodes(trees, 'name') + _nodes(trees, 'call')}))
        held = letters_held() & letters
        named = {request['var']} if 'var' in request else set()
        is_name = trees[0][0] == 'name' and trees[0][1] in held
        staying = OPERATIONS[operation].staying(letters, held, named, is_name=is_name)

        def read(scope):
            with freed(staying | named):
                return scope.value(trees[0])

        inner = _Scope(names, self.complex_names, True, self.functions, self.variable)
        if operation == 'integrate' and len(trees) == 4 and current.deriving is not None:
            with freed(staying):
                ends = [self.scalar(tree, f'«{name}»') for tree in trees[2:]]
            unworked = _held(read(inner), names[request['var']], ends)
            if unworked is not None:
                return unworked
        by = names[request['var']] if operation == 'diff' and 'var' in request else None
        body = with_integrals_held(by, lambda: read(inner))
        request['expr'] = to_text(body)
        with freed(staying):
            request |= {key: to_text(self.scalar(tree, f'«{name}»')) for key, tree in zip(fields[1:], trees[2:])}
        if 'order' in request:
            if not request['order'].isdigit():
                raise SyntaxProblem('El orden de una derivada es un número natural: 1, 2, 3…')
            request['order'] = int(request['order'])
        if operation == 'diff' and 'var' in request and not (self.evaluate or self.functions or body.has(sp.Integral)):
            x, function = names[request['var']], read(_Scope(names, self.complex_names, False))
            if isinstance(function, sp.Expr) and not function.is_Matrix:  # as typed, it keeps the function's domain
                return current.find('tv_derived', 'derivative_at')(name, function, x, request.get('order', 1), x, True)
        saved = current.definitions
        current.definitions = {}
        try:
            answer = current.answer(request)
            if answer['text'] in ('diverge', 'undefined'):
                raise SyntaxProblem(f'{name}(…) no tiene un valor finito.')
            current.warnings += answer['warnings']
            text = tv_print.with_all_digits(answer.get('whole', answer['text']))
            value = parse(text, self.names, self.complex_names)
            return value.evalf(15) if answer.get('inexact') else value
        finally:
            current.definitions = saved


def _held(f, t, ends):
    """∫ f dt between the ends, when the fundamental theorem gives its derivative; else None."""
    x = current.deriving
    if not isinstance(f, sp.Expr) or f.is_Matrix or x in f.free_symbols - {t} or not sp.Tuple(*ends).has(x):
        return None
    letters = dict.fromkeys(f.free_symbols, 1.37)
    for end in ends:  # an improper integral may diverge: it has to be worked out
        if end.is_number and not (
            end.is_finite and isinstance(value_at(f, {**letters, t: value_at(end, {})}), (int, float))
        ):
            return None
    if not f.is_real or f.has(sp.floor, sp.ceiling, sp.sign, sp.Heaviside, sp.Piecewise):
        low, high = (tv_print.spoken_of(end, current.unit) for end in ends)
        current.warnings.append(f'Vale mientras el integrando sea continuo entre {low} y {high}.')
    return sp.Integral(f, (t, *ends))


def _unworked(base, exponent):
    plain = base.doit() if base.is_Pow and base.exp.is_number and base.exp.doit().is_Rational else base
    guarded = base_for(plain, exponent.doit())
    return Pow(base if guarded == plain else guarded, exponent, evaluate=False)


def _read_ode(text, ics):
    text = re.sub(r"\b(\d*[xty])y'", r"\1 y'", str(text))  # xy′ is x·y′, not the derivative of a function xy
    pieces = split_top(text) + split_top(str(ics or ''))
    trees = [
        tv_syntax.read(
            piece, lambda name, inside: name in OF_ANGLE or name in TO_ANGLE or name in FUNCTIONS, leibniz=True
        )
        for piece in pieces
    ]
    primes = [node for tree in trees for node in _nodes(tree, 'prime')]
    functions = list(dict.fromkeys(name for _, name, _, _, _ in primes))
    # Whoever writes y'' + y = 0 without its variable means a place by the π of y'(π) = 1.
    has_places = any(not argument and not by for _, _, _, argument, by in primes)
    written = [by or (not has_places and argument[0] == 'name' and argument[1]) for _, _, _, argument, by in primes]
    variable = next(filter(None, written), None)
    words = set().union(*(tv_syntax.names_in(piece) for piece in pieces)) if pieces else set()
    typed_differentials = not functions and {'dx', 'dy'} <= words
    if typed_differentials:
        functions, variable = ['y'], 'x'
    if not functions:
        raise SyntaxProblem('Escribe una ecuación diferencial, como y′ = x·y o dy/dx = x·y.')
    if variable is None:
        free = [name for name in ('x', 't') if name not in functions and name in words]
        variable = free[0] if free else 't' if 'x' in functions else 'x'
    x = sym(variable)
    differentials = None
    equations, conditions = [], {}
    for piece in pieces:
        scope = _Scope({}, functions=() if typed_differentials and 'dx' in piece else tuple(functions), variable=x)
        scope.text = piece
        built = scope.build(tv_syntax.read(piece, scope.is_function, leibniz=True))
        if not isinstance(built, (sp.Eq, sp.Expr)) or built.is_Matrix or any(side.is_Matrix for side in built.args):
            raise SyntaxProblem(f'«{piece}» debe ser una igualdad entre dos expresiones, como y′ = x·y.')
        if not isinstance(built, sp.Eq):
            if _nodes(tv_syntax.read(piece, scope.is_function, leibniz=True), 'prime') or not equations:
                built = sp.Eq(built, 0, evaluate=False)
            else:
                raise SyntaxProblem(
                    f'«{piece}» no es una ecuación ni una condición inicial.' + tv_syntax.comma_hint(text)
                )
        if typed_differentials and 'dx' in piece:
            whole = sp.expand(built.lhs - built.rhs)
            m, n = whole.coeff(sym('dx')), whole.coeff(sym('dy'))
            if sp.expand(whole - m * sym('dx') - n * sym('dy')) != 0:
                raise SyntaxProblem('Cada término debe llevar dx o dy.')
            differentials = (sp.factor_terms(m), sp.factor_terms(n))
            y = sp.Function('y')(x)
            built = sp.Eq((m + n * y.diff(x)).subs(sym('y'), y), 0, evaluate=False)
        if _is_condition(built.lhs, x):
            conditions[built.lhs] = built.rhs
        else:
            equations.append(built)
    if not equations:
        raise SyntaxProblem('Falta la ecuación diferencial: solo hay condiciones.')
    return Ode(equations, [sp.Function(name)(x) for name in functions], x, conditions, differentials)


def _is_condition(side, x):
    return isinstance(side, sp.Subs) or (isinstance(side, sp.core.function.AppliedUndef) and side.args[0] != x)


def _nodes(tree, tag):
    """Every node of a tree with that tag, outermost first."""
    if isinstance(tree, (list, tuple)):
        found = [tree] if isinstance(tree, tuple) and tree and tree[0] == tag else []
        return found + [node for part in tree for node in _nodes(part, tag)]
    return []
