/*
 * Shows the data permissions, a membership link for members and a card with the reset and delete
 * actions. The switch values come in as props and leave as partial form changes, so the only state
 * kept here is whether each card is unfolded. The actions card listens to the `system` store
 * itself, whose value names the running action or is null when none runs.
 */
import { router } from 'expo-router';
import { useState, useSyncExternalStore } from 'react';
import { Card } from '@/ui/Card';
import { Divider } from '@/ui/Divider';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { SwitchRow } from './SwitchRow';
import type { FormChanges } from '../form/profileForm';
import { Badge } from '../screen/Badge';
import type { SystemActions } from '../state/createSystemActions';
import type { Standing } from '../state/standing';
import { LinkCard } from './LinkCard';
import { FoldHeader } from './SectionHeader';

interface SystemPanelProps {
  allowDatasetUse: boolean;
  allowRawPhotos: boolean;
  standing: Standing;
  system: SystemActions;
  /**
   * Gets just the field that was switched, such as `{ allowRawPhotos: true }`, so the receiver has
   * to merge it into the rest of the form.
   */
  onEdit: (changes: FormChanges) => void;
}

export function SystemPanel({ allowDatasetUse, allowRawPhotos, standing, system, onEdit }: SystemPanelProps) {
  // Unfolded at first, unlike the actions below. The badge is part of the header, so it stays in
  // sight when the card is folded; it goes by `allowDatasetUse` and takes no notice of the photo
  // switch.
  const [open, setOpen] = useState(true);
  return (
    <>
      <Card variant="rail">
        <FoldHeader
          title="Данные приложения"
          text="Что можно сохранять."
          badge={<Badge text={allowDatasetUse ? 'Разрешено' : 'Закрыто'} good={allowDatasetUse} />}
          open={open}
          onToggle={setOpen}
        />
        {open && (
          <>
            <Divider />
            <SwitchRow
              label="Данные для улучшения модели"
              hint="Обезличенные фичи, замеры и результаты помогают улучшать рекомендации."
              value={allowDatasetUse}
              onChange={(on) => onEdit({ allowDatasetUse: on })}
            />
            <SwitchRow
              label="Сохранять исходные фото"
              hint="Фото нужны для замеров тела и сравнения прогресса."
              value={allowRawPhotos}
              onChange={(on) => onEdit({ allowRawPhotos: on })}
            />
          </>
        )}
      </Card>
      {standing.isMember && (
        <LinkCard
          icon="card-account-details-outline"
          title="Членство"
          subtitle={standing.summary}
          onPress={() => router.push('/membership')}
        />
      )}
      <Actions system={system} />
    </>
  );
}

function Actions({ system }: { system: SystemActions }) {
  // Folded at first, so neither action can be pressed before the card has been opened.
  const [open, setOpen] = useState(false);
  // While one action runs, both rows are disabled, so the other can't be started beside it from
  // here. The busy notice stands outside the fold and shows even when the card is folded.
  // `subscribe` and `get` are passed as bare functions, so they must work without `this`.
  const running = useSyncExternalStore(system.subscribe, system.get);
  return (
    <Card variant="rail">
      <FoldHeader title="Системные действия" open={open} onToggle={setOpen} />
      {open && (
        <>
          <Divider />
          <ListRow
            icon="restore"
            title="Сбросить план к первому дню"
            subtitle="Планер вернётся к старту недели"
            disabled={running !== null}
            onPress={system.handleResetPlan}
          />
          <Divider />
          <ListRow
            icon="trash-can-outline"
            iconTone="danger"
            title="Удалить все данные"
            subtitle="Полный сброс профиля и локального аккаунта"
            disabled={running !== null}
            onPress={system.handleHardDeleteEverything}
          />
        </>
      )}
      {running && <Notice kind="busy" text={running === 'reset' ? 'Сбрасываем план…' : 'Удаляем данные…'} />}
    </Card>
  );
}
