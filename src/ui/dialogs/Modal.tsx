import { Modal as KitModal, type ModalProps } from '@mantine/core'
import { useLayer } from './use-layer.ts'
import { useTakesFocus } from './use-takes-focus.ts'

/** The kit's dialog, closed by Back as well. */
export function Modal(props: ModalProps) {
  useLayer(props.opened, props.onClose, props.closeOnEscape)
  const takesFocus = useTakesFocus(props.opened)
  return <KitModal {...props} {...takesFocus} />
}
