import { Modal as KitModal, type ModalProps } from '@mantine/core'
import { useLayer } from './use-layer.ts'

/** The kit's dialog, closed by Back as well. */
export function Modal(props: ModalProps) {
  useLayer(props.opened, props.onClose, props.closeOnEscape)
  return <KitModal {...props} />
}
