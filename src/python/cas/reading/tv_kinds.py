"""What may stand where in typed mathematics.

SymPy lets a tuple, a relation or a matrix into a sum or a sine, and fails much later and in English. Here they are
refused while the text is read, with a sentence that says what to change.
"""

import sympy as sp
from sympy.logic.boolalg import Boolean

from tv_names import NameProblem
from tv_syntax import DECIMAL_POINT

# Functions that take matrices, and say themselves when they get a number.
OF_MATRICES = frozenset(
    'Matrix det determinante inv inversa transpose traspuesta transpuesta adj adjunta adjugate rref rank rango trace '
    'traza norm norma resolver dot cross div divergencia rot curl rotacional PR exp re im conj conjugate Abs abs '
    'mean media mode moda median mediana variance varianza std'.split()
)
OF_CONDITIONS = frozenset({'And', 'Or', 'Not'})


def value(built):
    """An expression or a matrix, as it is."""
    if isinstance(built, (sp.Expr, sp.MatrixBase)):
        return built
    if not isinstance(built, sp.Tuple):
        raise NameProblem('Una igualdad o una desigualdad no es un número: escríbela sola, fuera de la operación.')
    if len(built) == 2 and built[1].is_Integer:
        raise NameProblem(f'{DECIMAL_POINT} Un vector va entre corchetes: [1, 2].')
    raise NameProblem('No se puede operar con una lista entre paréntesis: quita la coma, o escribe un vector como [x, y].')


def scalar(built, place):
    """An expression, as it is. `place` ends the sentence «… no puede ir en …»."""
    if isinstance(value(built), sp.MatrixBase):
        raise NameProblem(f'Un vector o una matriz no puede ir en {place}: escribe un número o una expresión.')
    return built


def row(items):
    """[1, 2, 3] as a matrix; a list of equations or of points stays a list."""
    if all(isinstance(item, sp.Expr) and not item.is_Matrix for item in items):
        return sp.ImmutableMatrix([items])
    if any(item.is_Matrix for item in items):
        raise NameProblem('Escribe cada fila de la matriz entre corchetes: [[1, 2], [3, 4]].')
    return sp.Tuple(*items)


def check_comparison(sign, sides):
    for side in sides:
        scalar(side, 'una desigualdad')
        if sign not in ('=', '!=') and (side is sp.nan or (side.is_number and side.is_extended_real is False)):
            raise NameProblem('Los números complejos no tienen orden: una desigualdad solo compara números reales.')


def call(name, function, arguments):
    """A function of arguments that are of the kinds that it takes, and in its domain."""
    for argument in arguments:
        if name in OF_CONDITIONS:
            if not isinstance(argument, Boolean):
                raise NameProblem(f'«{name}» necesita condiciones, como x > 0.')
        elif name in OF_MATRICES:
            value(argument)
        elif name != 'Piecewise':
            scalar(argument, f'«{name}»')
    try:
        return function(*arguments)
    except sp.matrices.exceptions.ShapeError:
        raise
    except (TypeError, ValueError):  # how SymPy refuses max(i, 1) or fibonacci(1/2, x)
        raise NameProblem(f'«{name}» no está definida para esos valores: revisa sus argumentos.') from None
