"""What the names of typed mathematics mean: functions in Spanish and English, constants, matrix operations.

Each builder takes SymPy arguments that are already read and gives a SymPy object.
"""

import sympy as sp
from sympy import Integer, S, pi
from sympy.functions.elementary.hyperbolic import HyperbolicFunction, InverseHyperbolicFunction
from sympy.functions.elementary.trigonometric import InverseTrigonometricFunction, TrigonometricFunction

from tv_patience import within
from tv_values import real_power, same_value

TOO_BIG = 'El resultado es demasiado grande para escribirlo entero.'
MAX_DIGITS = 10000
_LARGEST_COUNT = 3000


class NameProblem(Exception):
    """Why a function cannot take these arguments, as a Spanish sentence."""


def power(base, exponent):
    """base^exponent in the real reading: ∛(−8) is −2, and a result too long to print is refused."""
    if getattr(base, 'is_Matrix', False):
        return _matrix_power(base, exponent)
    if base.is_Rational and exponent.is_Rational:
        bits = max(abs(base.p).bit_length(), base.q.bit_length())
        if bits > 1 and bits * abs(exponent) > MAX_DIGITS * 3.33:
            raise NameProblem(TOO_BIG)
        if base == 0 and exponent < 0:
            raise NameProblem('No se puede dividir entre cero.')
    elif exponent.is_Integer and abs(exponent) > 10**6 and not base.is_Symbol:
        raise NameProblem(TOO_BIG)
    return real_power(base, exponent)


def divide(above, below):
    if getattr(below, 'is_Matrix', False):
        raise NameProblem('No se puede dividir entre una matriz: multiplica por su inversa, A^-1.')
    if below.is_zero:
        raise NameProblem('No se puede dividir entre cero.')
    return above / below


def root(base, index=Integer(2)):
    return power(base, 1 / index)


def factorial(n):
    return sp.factorial(_bounded(n))


def _matrix_power(base, exponent):
    if exponent.is_Symbol and exponent.name == 'T':
        return base.T
    if base.rows != base.cols:
        raise NameProblem('Solo una matriz cuadrada se puede elevar a una potencia.')
    if exponent.is_Symbol:
        return _nth_power(base, exponent)
    if not exponent.is_Integer:
        raise NameProblem('El exponente de una matriz debe ser un número entero.')
    if abs(exponent) > 1000:
        raise NameProblem(TOO_BIG)
    if exponent < 0 and sp.simplify(base.det()) == 0:
        raise NameProblem('La matriz no tiene inversa: su determinante es 0.')
    return base**exponent


def _nth_power(base, letter):
    """Aⁿ for n = 1, 2, 3…, when one formula of real numbers gives them all."""
    n = sp.Dummy(integer=True, positive=True)
    try:
        found = within(3, lambda: sp.ImmutableMatrix(base**n).applyfunc(lambda entry: sp.powsimp(sp.expand(entry))))
    except (ValueError, NotImplementedError, sp.matrices.exceptions.MatrixError):
        found = None
    fits = found is not None and not found.has(sp.I, sp.MatPow, sp.KroneckerDelta) and letter not in base.free_symbols
    if not fits or any(same_value(*pair) is False for k in (1, 2, 3, 6) for pair in zip(found.subs(n, k), base**k)):
        raise NameProblem('No encontré una fórmula para esta potencia: calcula A^2, A^3… y busca la pauta.')
    return found.subs(n, letter)


def _bounded(n):
    if n.is_number and n.is_comparable and abs(n) > _LARGEST_COUNT:
        raise NameProblem(TOO_BIG)
    return n


def _log(x, base=None):
    if x.is_zero:
        raise NameProblem('El logaritmo de 0 no existe.')
    if base is None:
        return sp.log(x)
    if base == 1 or base.is_nonpositive:
        raise NameProblem('La base de un logaritmo debe ser positiva y distinta de 1.')
    return sp.log(x, base)


def _permutations(n, r=None):
    return (
        factorial(n)
        if r is None
        else sp.ff(_bounded(n), _bounded(r)) if r.is_Integer else factorial(n) / factorial(n - r)
    )


def _round(x, places=S.Zero):
    """To the nearest number with so many decimals; a half goes away from zero."""
    if not (x.is_comparable and places.is_Integer and abs(places) <= 1000):
        raise NameProblem('Solo se puede redondear un número, como en round(2.345, 2).')
    unit = Integer(10) ** -places
    return sp.sign(x) * sp.floor(abs(x) / unit + S.Half) * unit


def _data(items):
    """The values of a list, [4, 8, 6], or of the arguments themselves."""
    return list(items[0]) if len(items) == 1 and getattr(items[0], 'is_Matrix', False) else list(items)


def _mean(*items):
    return sp.Add(*_data(items)) / len(_data(items))


def _median(*items):
    if not all(item.is_comparable for item in _data(items)):
        raise NameProblem('La mediana se calcula solo con números.')
    ordered = sorted(_data(items))
    return (ordered[(len(ordered) - 1) // 2] + ordered[len(ordered) // 2]) / 2


def _mode(*items):
    values = _data(items)
    most = max(values.count(value) for value in values)
    found = [value for value in dict.fromkeys(values) if values.count(value) == most]
    return found[0] if len(found) == 1 else sp.ImmutableMatrix([found])


def _variance(*items):
    """Of a sample: divided by one less than there are."""
    values, mean = _data(items), _mean(*items)
    if len(values) < 2:
        raise NameProblem('La varianza necesita al menos dos datos.')
    return sp.simplify(sum((value - mean) ** 2 for value in values) / (len(values) - 1))


def _repeated(n, *counts):
    counts = counts[0] if len(counts) == 1 and isinstance(counts[0], sp.MatrixBase) else counts
    if (n - sum(counts)).is_negative:
        raise NameProblem(f'Las repeticiones suman {sum(counts)}, más que los {n} elementos.')
    return factorial(n) / sp.Mul(*(factorial(count) for count in counts))


def _exp(value):
    """For a matrix of fractions times a letter, a sum of exponentials, sines and cosines with tidy coefficients."""
    if not getattr(value, 'is_Matrix', False) or len(value.free_symbols) != 1 or not value.is_square:
        return sp.exp(value)
    (letter,) = value.free_symbols
    numbers = value / letter
    if not all(entry.is_Rational for entry in numbers):
        return sp.exp(value)
    x, t = sp.Dummy(), sp.Dummy(real=True)
    polynomial = numbers.charpoly().as_expr(x)
    if any(sp.degree(factor, x) > 2 for factor, _ in sp.factor_list(polynomial, x)[1]):
        return sp.exp(value)
    # e^(At) is the sum of the residues of e^(xt)·(xI − A)⁻¹; those of conjugate roots have equal real parts.
    adjugate = (x * sp.eye(value.rows) - numbers).adjugate(method='berkowitz')
    roots = sp.roots(polynomial, x)
    total = sp.zeros(value.rows)
    for pole, times in roots.items():
        others = sp.prod((x - other) ** count for other, count in roots.items() if other != pole)
        real, imaginary = pole.as_real_imag()
        for k in range(times):
            part = (adjugate / others).diff(x, times - 1 - k).subs(x, pole)
            part = part.applyfunc(lambda entry: sp.expand(sp.radsimp(sp.expand(entry))))
            wave = part.applyfunc(sp.re) * sp.cos(imaginary * t) - part.applyfunc(sp.im) * sp.sin(imaginary * t)
            total += wave * t**k * sp.exp(real * t) / (sp.factorial(k) * sp.factorial(times - 1 - k))
    return sp.ImmutableMatrix(total.subs(t, letter))


def _matrix(value):
    if not getattr(value, 'is_Matrix', False):
        raise NameProblem('Aquí hace falta una matriz, como [[1, 2], [3, 4]].')
    return value


def _without_letters(value, name):
    if _matrix(value).free_symbols:
        raise NameProblem(
            f'Con letras, el resultado depende de sus valores: escribe solo {name}(A) para ver los casos.'
        )
    return value


def _square(value):
    if _matrix(value).rows != value.cols:
        raise NameProblem('La matriz debe ser cuadrada.')
    return value


def _solve_matrix(a, b):
    """`resolver(A, b)`: the x with A·x = b."""
    if not getattr(a, 'is_Matrix', False):
        raise NameProblem('«resolver(A, b)» necesita una matriz A y un vector b.')
    _matrix(b)
    if b.rows == 1 and b.cols == a.rows and a.rows != 1:
        b = b.T
    if b.rows != a.rows:
        raise NameProblem(f'A tiene {a.rows} filas y b tiene {b.rows}: deben coincidir.')
    if a.rows == a.cols and sp.simplify(a.det()) != 0:
        return a.LUsolve(b).applyfunc(sp.simplify)
    unknowns = sp.symbols(f'x_1:{a.cols + 1}', real=True)
    if b.cols != 1:
        raise NameProblem('La matriz A no tiene inversa: el sistema no tiene una solución única.')
    solutions = sp.linsolve((a, b), *unknowns)
    if not solutions:
        raise NameProblem('El sistema no tiene solución.')
    return sp.ImmutableMatrix(list(next(iter(solutions))))


def _norm(value):
    return sp.sqrt(sum(sp.Abs(item) ** 2 for item in value)) if getattr(value, 'is_Matrix', False) else sp.Abs(value)


def _bars(value):
    """|A| is the determinant, and |v| the length of a vector."""
    return _square(value).det() if getattr(value, 'is_Matrix', False) and 1 not in value.shape else _norm(value)


def _size(n):
    if not (n.is_Integer and 0 < n <= 50):
        raise NameProblem('El tamaño de una matriz va de 1 a 50.')
    return int(n)


def _product_of_vectors(name):
    def build(a, b):
        a, b = _matrix(a), _matrix(b)
        if len(a) != len(b) or (name == 'cross' and len(a) != 3):
            raise NameProblem('Los dos vectores deben tener las mismas componentes (3 para el producto vectorial).')
        return getattr(a.reshape(1, len(a)), name)(b.reshape(1, len(b)))

    return build


_SPACE = sp.symbols('x y z', real=True)


def _components(arguments):
    found = list(arguments[0]) if len(arguments) == 1 and getattr(arguments[0], 'is_Matrix', False) else arguments
    if len(found) not in (2, 3):
        raise NameProblem('El campo debe tener 2 o 3 componentes: (P, Q, R).')
    return list(found) + [S.Zero] * (3 - len(found))


def _gradient(f):
    variables = _SPACE if f.has(_SPACE[2]) else _SPACE[:2]
    return sp.ImmutableMatrix([[sp.diff(f, v) for v in variables]])


def _divergence(*field):
    return sum(sp.diff(part, v) for part, v in zip(_components(field), _SPACE))


def _curl(*field):
    p, q, r = _components(field)
    x, y, z = _SPACE
    return sp.ImmutableMatrix([[r.diff(y) - q.diff(z), p.diff(z) - r.diff(x), q.diff(x) - p.diff(y)]])


def _laplacian(f):
    return sum(sp.diff(f, v, 2) for v in _SPACE)


def _piecewise(*branches):
    if not all(isinstance(branch, sp.Tuple) and len(branch) == 2 for branch in branches):
        raise NameProblem('Escribe cada tramo como (expresión, condición).')
    return sp.Piecewise(*((value, condition if condition.free_symbols else condition.doit()) for value, condition in branches))


CONSTANTS = {
    'pi': pi,
    'e': S.Exp1,
    'i': S.ImaginaryUnit,
    'oo': S.Infinity,
    'True': S.true,
    'False': S.false,
    'nan': S.NaN,
    'zoo': S.ComplexInfinity,
    'EulerGamma': S.EulerGamma,
    'GoldenRatio': S.GoldenRatio,
    'Catalan': S.Catalan,
}

# Functions of an angle, and those that give one: the reader applies the angle unit.
OF_ANGLE = {
    'sin': sp.sin,
    'cos': sp.cos,
    'tan': sp.tan,
    'cot': sp.cot,
    'sec': sp.sec,
    'csc': sp.csc,
}
TO_ANGLE = {
    'asin': sp.asin,
    'acos': sp.acos,
    'atan': sp.atan,
    'acot': sp.acot,
    'asec': sp.asec,
    'acsc': sp.acsc,
    'atan2': sp.atan2,
    'arg': sp.arg,
}

# name → (builder, fewest arguments, most arguments)
FUNCTIONS = {
    'exp': (_exp, 1, 1),
    'log': (_log, 1, 2),
    'ln': (_log, 1, 1),
    'log10': (lambda x: _log(x, Integer(10)), 1, 1),
    'log2': (lambda x: _log(x, Integer(2)), 1, 1),
    'sqrt': (root, 1, 1),
    'cbrt': (lambda x: root(x, Integer(3)), 1, 1),
    'root': (root, 2, 2),
    'nthRoot': (root, 1, 2),
    'Abs': (_bars, 1, 1),
    'abs': (_bars, 1, 1),
    'sign': (sp.sign, 1, 1),
    'floor': (sp.floor, 1, 1),
    'ceiling': (sp.ceiling, 1, 1),
    'ceil': (sp.ceiling, 1, 1),
    'frac': (sp.frac, 1, 1),
    'round': (_round, 1, 2),
    'fix': (lambda x: sp.sign(x) * sp.floor(abs(x)), 1, 1),
    'hypot': (lambda *sides: sp.sqrt(sum(side**2 for side in sides)), 1, 40),
    'mean': (_mean, 1, 1000),
    'media': (_mean, 1, 1000),
    'median': (_median, 1, 1000),
    'mediana': (_median, 1, 1000),
    'mode': (_mode, 1, 1000),
    'moda': (_mode, 1, 1000),
    'variance': (_variance, 1, 1000),
    'varianza': (_variance, 1, 1000),
    'std': (lambda *items: sp.sqrt(_variance(*items)), 1, 1000),
    'factorial': (factorial, 1, 1),
    'binomial': (lambda n, k: sp.binomial(_bounded(n), _bounded(k)), 2, 2),
    'nCr': (lambda n, k: sp.binomial(_bounded(n), _bounded(k)), 2, 2),
    'nPr': (_permutations, 2, 2),
    'VR': (power, 2, 2),
    'CR': (lambda n, k: sp.binomial(_bounded(n + k - 1), _bounded(k)), 2, 2),
    'PR': (_repeated, 2, 40),
    'PC': (lambda n: factorial(n - 1), 1, 1),
    'subfactorial': (lambda n: sp.subfactorial(_bounded(n)), 1, 1),
    'catalan': (lambda n: sp.catalan(_bounded(n)), 1, 1),
    'bell': (lambda n: sp.bell(_bounded(n)), 1, 1),
    'stirling2': (lambda n, k: sp.functions.combinatorial.numbers.stirling(n, k), 2, 2),
    'stirling1': (lambda n, k: sp.functions.combinatorial.numbers.stirling(n, k, kind=1), 2, 2),
    'multinomial': (lambda *counts: _repeated(sum(counts), *counts), 1, 40),
    'fibonacci': (lambda n: sp.fibonacci(_bounded(n)), 1, 1),
    **dict.fromkeys(('gamma', 'Gamma'), (lambda x: sp.gamma(_bounded(x)), 1, 1)),
    'beta': (sp.beta, 2, 2),
    'zeta': (sp.zeta, 1, 2),
    'erf': (sp.erf, 1, 1),
    'erfc': (sp.erfc, 1, 1),
    'erfi': (sp.erfi, 1, 1),
    'Heaviside': (sp.Heaviside, 1, 2),
    'DiracDelta': (sp.DiracDelta, 1, 2),
    'KroneckerDelta': (sp.KroneckerDelta, 2, 2),
    'Max': (sp.Max, 1, 40),
    'max': (sp.Max, 1, 40),
    'Min': (sp.Min, 1, 40),
    'min': (sp.Min, 1, 40),
    're': (sp.re, 1, 1),
    'im': (sp.im, 1, 1),
    'conjugate': (sp.conjugate, 1, 1),
    'conj': (sp.conjugate, 1, 1),
    'Mod': (sp.Mod, 2, 2),
    'mod': (sp.Mod, 2, 2),
    'gcd': (lambda *items: sp.gcd(items), 2, 40),
    'mcd': (lambda *items: sp.gcd(items), 2, 40),
    'lcm': (lambda *items: sp.lcm(items), 2, 40),
    'mcm': (lambda *items: sp.lcm(items), 2, 40),
    'And': (sp.And, 1, 40),
    'Or': (sp.Or, 1, 40),
    'Not': (sp.Not, 1, 1),
    'Piecewise': (_piecewise, 1, 40),
    'sinh': (sp.sinh, 1, 1),
    'cosh': (sp.cosh, 1, 1),
    'tanh': (sp.tanh, 1, 1),
    'coth': (sp.coth, 1, 1),
    'sech': (sp.sech, 1, 1),
    'csch': (sp.csch, 1, 1),
    'asinh': (sp.asinh, 1, 1),
    'acosh': (sp.acosh, 1, 1),
    'atanh': (sp.atanh, 1, 1),
    'acoth': (sp.acoth, 1, 1),
    'asech': (sp.asech, 1, 1),
    'acsch': (sp.acsch, 1, 1),
    'Si': (sp.Si, 1, 1),
    'Ci': (sp.Ci, 1, 1),
    'Shi': (sp.Shi, 1, 1),
    'Chi': (sp.Chi, 1, 1),
    'Ei': (sp.Ei, 1, 1),
    'li': (sp.li, 1, 1),
    'fresnels': (sp.fresnels, 1, 1),
    'fresnelc': (sp.fresnelc, 1, 1),
    'LambertW': (sp.LambertW, 1, 2),
    'polylog': (sp.polylog, 2, 2),
    'expint': (sp.expint, 2, 2),
    'uppergamma': (sp.uppergamma, 2, 2),
    'lowergamma': (sp.lowergamma, 2, 2),
    'digamma': (sp.digamma, 1, 1),
    'polygamma': (sp.polygamma, 2, 2),
    'loggamma': (sp.loggamma, 1, 1),
    'harmonic': (sp.harmonic, 1, 2),
    'besselj': (sp.besselj, 2, 2),
    'bessely': (sp.bessely, 2, 2),
    'besseli': (sp.besseli, 2, 2),
    'besselk': (sp.besselk, 2, 2),
    'elliptic_f': (sp.elliptic_f, 2, 2),
    'elliptic_e': (sp.elliptic_e, 1, 2),
    'elliptic_k': (sp.elliptic_k, 1, 1),
    'Matrix': (_matrix, 1, 1),
    'det': (lambda a: _square(a).det(), 1, 1),
    'determinante': (lambda a: _square(a).det(), 1, 1),
    'inv': (lambda a: power(_square(a), Integer(-1)), 1, 1),
    'inversa': (lambda a: power(_square(a), Integer(-1)), 1, 1),
    'transpose': (lambda a: _matrix(a).T, 1, 1),
    'traspuesta': (lambda a: _matrix(a).T, 1, 1),
    'transpuesta': (lambda a: _matrix(a).T, 1, 1),
    'adj': (lambda a: _square(a).adjugate(), 1, 1),
    'adjunta': (lambda a: _square(a).adjugate(), 1, 1),
    'adjugate': (lambda a: _square(a).adjugate(), 1, 1),
    'rref': (lambda a: _without_letters(a, 'rref').rref()[0], 1, 1),
    'rank': (lambda a: Integer(_without_letters(a, 'rango').rank()), 1, 1),
    'rango': (lambda a: Integer(_without_letters(a, 'rango').rank()), 1, 1),
    'trace': (lambda a: _square(a).trace(), 1, 1),
    'traza': (lambda a: _square(a).trace(), 1, 1),
    'norm': (_norm, 1, 1),
    'norma': (_norm, 1, 1),
    'identidad': (lambda n: sp.ImmutableMatrix(sp.eye(_size(n))), 1, 1),
    'identity': (lambda n: sp.ImmutableMatrix(sp.eye(_size(n))), 1, 1),
    'ceros': (lambda n, m=None: sp.ImmutableMatrix(sp.zeros(_size(n), _size(m or n))), 1, 2),
    'unos': (lambda n, m=None: sp.ImmutableMatrix(sp.ones(_size(n), _size(m or n))), 1, 2),
    'resolver': (_solve_matrix, 2, 2),
    'dot': (_product_of_vectors('dot'), 2, 2),
    'cross': (_product_of_vectors('cross'), 2, 2),
    'grad': (_gradient, 1, 1),
    'gradiente': (_gradient, 1, 1),
    'div': (_divergence, 1, 3),
    'divergencia': (_divergence, 1, 3),
    'rot': (_curl, 1, 3),
    'curl': (_curl, 1, 3),
    'rotacional': (_curl, 1, 3),
    'laplacian': (_laplacian, 1, 1),
    'laplaciano': (_laplacian, 1, 1),
}

# Smooth but at the edges of their domain, where a modulus has its corner and a sign its step. An arccotangent jumps at 0.
_FAMILIES = (TrigonometricFunction, InverseTrigonometricFunction, HyperbolicFunction, InverseHyperbolicFunction)
SMOOTH = {sp.exp, sp.log, sp.Abs, sp.sign, sp.erf} | {
    function
    for function in (*OF_ANGLE.values(), *TO_ANGLE.values(), *(build for build, *_ in FUNCTIONS.values()))
    if isinstance(function, type) and issubclass(function, _FAMILIES) and function not in (sp.acot, sp.atan2)
}

# They derive with respect to x, y and z.
OF_SPACE = {name for name, (build, *_) in FUNCTIONS.items() if build in (_gradient, _divergence, _curl, _laplacian)}

# Commands that may stand inside a larger expression → the operation that answers them.
OPERATORS = {
    word: operation
    for operation, words in {
        'diff': 'diff derivative Derivative derivar derivada D',
        'integrate': 'integrate integral integrar int Integrate Integral',
        'limit': 'limit lim limite Limit',
        'summation': 'sum summation suma Sum',
        'product': 'product producto Product prod',
        'simplify': 'simplify simplificar',
        'expand': 'expand expandir',
        'factor': 'factor factorizar',
        'apart': 'apart',
    }.items()
    for word in words.split()
}
