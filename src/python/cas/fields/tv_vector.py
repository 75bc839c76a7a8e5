"""The operation `vector`: one action on a scalar or vector field, in an orthogonal coordinate system."""

import tv_field_integrals as integrals
import tv_field_operators as operators
from tv_coordinates import dot
from tv_core import UserError, to_text
from tv_field_request import FieldRequest


def op_vector(request):
    action = ACTIONS.get(request.get('action'))
    if action is None:
        raise UserError(f'Acción desconocida: {request.get("action")}')
    asked = FieldRequest(request)
    return {'ok': True, 'text': '', 'latex': '', 'steps': [], **action(asked), 'warnings': asked.warnings}


def cart(asked):
    """The field in x, y, z with the values of its constants; of a scalar field, also its gradient."""
    system, inverse = asked.valued_system(), asked.inverse()
    if not (system.position and inverse):
        raise UserError('Para graficar hacen falta x, y, z en las coordenadas del sistema, y su inversa.')
    field = asked.valued_field()
    F = system.grad(*field) if asked.is_scalar else field
    components = [dot(F, system.grad(x)) for x in system.position]
    data = {'F': [to_text(system.at(part, inverse)) for part in components]}
    if asked.is_scalar:
        data['f'] = to_text(system.at(*field, inverse))
    return {'data': data}


ACTIONS = {
    'analyze': operators.analyze,
    'directional': operators.directional,
    'identities': operators.identities,
    'line': integrals.line,
    'flux': integrals.flux,
    'green': integrals.green,
    'stokes': integrals.stokes,
    'gauss': integrals.gauss,
    'cart': cart,
}
