"""Lleva lo que calcula tu programa a Gráficas 2D y al CAS."""

# Students read these docstrings in the editor, and are offered every name here that has no underscore in front.
import json as _json
import sys as _sys

import tv_host as _host
import tv_sent_lines as _lines


def plot(*objetos) -> None:
    """Dibuja en Gráficas 2D, que se abre al terminar el programa.

    Admite expresiones y ecuaciones de SymPy, dos listas de números seguidas (los x y los y de unos puntos) y textos
    como los que se escriben en Gráficas 2D.

    plot(x**2, "y = 2x + 1")
    plot([1, 2, 3], [2, 4, 9])"""
    _host.emit('plot', exprs=_lines.graph_lines(objetos))


def cas(orden) -> str:
    """Pide un cálculo al CAS y devuelve su respuesta como texto. Lo que define vale hasta que acaba el programa.

    cas("derivar(x^3, x)")
    cas("f(x) := x^2 + 1")"""
    if not _host.can_wait():
        raise RuntimeError('Este navegador no permite esperar la respuesta del CAS: calcula con SymPy.')
    answer = _json.loads(_host.ask('cas', expr=_lines.line_text(orden)) or '{}')
    if not answer.get('ok'):
        raise RuntimeError(f'CAS: {answer.get("error") or "no hubo respuesta."}')
    for warning in answer.get('warnings', ()):
        print(f'CAS: {warning}', file=_sys.stderr)
    return _lines.with_ln(answer['text'])


def enviar_al_cas(orden) -> None:
    """Deja una orden en el cuaderno del CAS, donde se ve con sus pasos.

    enviar_al_cas("integrar(x*cos(x), x)")"""
    _host.emit('cas', expr=_lines.line_text(orden))
