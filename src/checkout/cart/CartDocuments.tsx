import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Sheet } from '@/ui/Sheet';
import type { NativeCartContext } from './nativeCartRecords';

interface CartDocumentsProps {
  open: boolean;
  documents: NativeCartContext['documents'];
  onClose: () => void;
}

/** What the member accepts, word for word as the service has it. */
export function CartDocuments({ open, documents, onClose }: CartDocumentsProps) {
  return (
    <Sheet
      tall
      open={open}
      title="Условия участия"
      closeLabel="Свернуть документы"
      onClose={onClose}
      footer={<Button label="Закрыть" onPress={onClose} />}
    >
      {documents.documents.map(({ version, title, content }) => (
        <Card key={version} title={title}>
          <AppText selectable tone="soft">
            {content}
          </AppText>
        </Card>
      ))}
      {!!documents.refund_information && (
        <AppText selectable tone="soft">
          {documents.refund_information}
        </AppText>
      )}
    </Sheet>
  );
}
