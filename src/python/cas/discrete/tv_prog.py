"""The operation `prog`: its tools, and the means between two numbers."""

from sympy import Add, Integer, simplify

from tv_board import equal
from tv_core import UserError, result, spoken, step, to_text
from tv_core import to_latex as L
from tv_progressions import arithmetic, geometric, real_ratios, typed_number
from tv_sequence_patterns import guess


def op_prog(request):
    """`arith`, `geom`: whatever the data allow. `means`: numbers between two others. `guess`: the general term."""
    tool = {'arith': arithmetic, 'geom': geometric, 'means': means, 'guess': guess}.get(request.get('sub') or 'arith')
    if tool is None:
        raise UserError(f'Herramienta de progresiones desconocida: {request.get("sub")}')
    return tool(request)


def means(request):
    a, b = (typed_number(request.get(key), name) for key, name in (('expr', 'A'), ('b', 'B')))
    count = typed_number(request.get('k') or '1', 'El número de medios')
    if not (count.is_Integer and 0 < count <= 100):
        raise UserError('El número de medios debe ser un número natural hasta 100.')
    k, kind = int(count), request.get('kind') or 'arit'
    gaps = k + 1
    if kind == 'geom':
        if a == 0 or b == 0 or gaps % 2 == 0 and (b / a).is_negative:
            raise UserError('Entre esos extremos no hay medios geométricos reales.')
        size = real_ratios(b / a, Integer(gaps))[0]
        inner = [simplify(a * size**i) for i in range(1, gaps)]
        steps = [
            step(
                'Contar los pasos',
                equal('a_{%d}' % (k + 2), 'a_1 r^{%d}' % gaps),
                f'Con {k} medios hay {k + 2} términos: de un extremo al otro se multiplica {gaps} veces por r.',
            ),
            step(
                'Hallar la razón',
                equal(
                    'r',
                    rf'\sqrt[{gaps}]{{\frac{{{L(b)}}}{{{L(a)}}}}}'
                    if gaps > 2
                    else rf'\sqrt{{\frac{{{L(b)}}}{{{L(a)}}}}}',
                    L(size),
                ),
            ),
        ]
        warnings = [f'También vale r = {spoken(-size)}: los medios alternan de signo.'] if gaps % 2 == 0 else []
    elif kind == 'arit':
        size = (b - a) / gaps
        inner = [simplify(a + i * size) for i in range(1, gaps)]
        steps = [
            step(
                'Contar los pasos',
                equal('a_{%d}' % (k + 2), 'a_1+%dd' % gaps),
                f'Con {k} medios hay {k + 2} términos: de un extremo al otro se suma {gaps} veces d.',
            ),
            step(
                'Hallar la diferencia',
                equal('d', rf'\frac{{{L(b)}-{L(a) if a.is_nonnegative else f"({L(a)})"}}}{{{gaps}}}', L(size)),
            ),
        ]
        warnings = []
    else:
        raise UserError('Elige arit o geom.')
    latex = r',\ '.join(L(value) for value in inner)
    steps.append(step('Medios', latex, 'Se parte del primer extremo y se repite el paso.'))
    return result(
        Add(0),
        text=', '.join(to_text(value) for value in inner),
        latex=latex,
        numeric=False,
        steps=steps,
        warnings=warnings,
        inputLatex=rf'{L(a)},\ \ldots,\ {L(b)}',
    )
