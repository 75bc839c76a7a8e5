"""The operation `discrete`: linear recurrences, and generating functions both ways."""

from tv_core import UserError
from tv_generating_functions import generating_function
from tv_recurrences import solve_recurrence


def op_discrete(request):
    """`sub`: recurrence (`expr`: the recurrence with its first terms) or genfunc (`expr`: aₙ in n, or G in x)."""
    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Herramienta de matemática discreta desconocida: {sub}')
    return SUBS[sub](request)


SUBS = {'recurrence': solve_recurrence, 'genfunc': generating_function}
