/*
 * Stops the app behind an alert that offers a reload, to try the pending change again, and, while
 * the state is still `enter`, a way to call the exam off and restore the user's records.
 */
import { createStorageAccess } from '../records/storage.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { callOff, canCallOff } from './transition.ts'

/** Replaces the whole page when an exam's data could not change hands: nothing may run on half a data set. */
export function showStorageFailure(root: HTMLElement, error: unknown): void {
  console.error('[almacenamiento] transición detenida:', error)
  const storage = createStorageAccess()
  const startNormally = () => {
    // This must come before the reload, since a state left at `enter` would make the next start
    // try the same move again. If it throws, the page stays as it is.
    callOff(storage)
    location.reload()
  }
  root.replaceChildren(
    h(
      'section.storage-failure',
      { role: 'alert' },
      h('h1', {}, 'Tus datos necesitan un momento de atención'),
      h(
        'p',
        {},
        'No pudimos completar el cambio de modo. La aplicación se detuvo para evitar trabajar con datos incompletos.',
      ),
      h(
        'p',
        {},
        'Puede faltar espacio de almacenamiento o permiso para guardar. No borres los datos de Tavelo: conserva el perfil y su copia de respaldo.',
      ),
      h(
        'button.btn.primary',
        { type: 'button', onclick: () => location.reload() },
        'Reintentar con seguridad',
      ),
      canCallOff(storage) &&
        h('button.btn', { type: 'button', onclick: startNormally }, 'Seguir sin examen, con mis datos'),
    ),
  )
}
